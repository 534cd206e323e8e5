/*
 * Lets people manage how they sign in: password, token, mail address, one-time codes and security
 * keys. Nearly every change first passes requirePassword, which throws on a wrong password, so
 * that nothing after it runs. One-time codes and keys are set up in two steps: the first hands out
 * a seed or a challenge that is kept in memory, the second stores the result in the person's
 * secrets once it's proven. Changes that show in the account end with tellOfAccount.
 */
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { SecurityEndpoints, SigninTry } from '@/core/api/endpoints/security'
import { Buffer } from 'node:buffer'
import { renderSVG } from 'uqr'
import { hashOfPassword, isOneTimeCode, newSeed, randomText } from '../account/credentials'
import { member } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { isEmailAddress } from '../joining/endpoints'
import { page } from '../paging'
import { paged, shortText, text, yesOrNo } from '../parameters'
import { Table } from '../table'
import { tellOfAccount } from '../users/profiles'
import { newChallenge, registeredKey } from './securityKeys'
import { beginTry, requirePassword } from './tries'

export function tables() {
  return {
    signins: new Table<SigninTry & { userId: string }>(),
    /** addresses whose mail hasn't been answered yet, by its code */
    unverifiedEmails: new Table<{ id: string, userId: string, email: string }>(),
  }
}

export function addSamples({ db }: World, { personNamed, ago }: Samples) {
  const userId = personNamed('mira').id
  // Hours ago and outcome: a success long ago, then a failure that is followed by a success an
  // hour later.
  for (const [hours, success] of [[300, true], [50, false], [49, true]] as const) {
    const time = ago(hours)
    db.signins.add({ id: newId(time.getTime()), userId, success, ip: '192.0.2.7', createdAt: time.toISOString() })
  }
}

/** Seeds of one-time codes that nobody has proven to have, by person. */
const newSeeds = new Map<string, string>()

export const endpoints: Answers<SecurityEndpoints> = {
  'i/change-password': member({ currentPassword: text, newPassword: text }, ({ currentPassword, newPassword }, { me, db }) => {
    requirePassword(me, currentPassword)
    // The form lets an empty text through, so it's refused here.
    if (!newPassword)
      fail('INVALID_PARAM', { param: 'newPassword' })
    me.secrets.passwordHash = hashOfPassword(newPassword)
    db.samplePasswords.deleteWhere(({ username }) => username === me.username)
  }),

  'i/regenerate_token': member({ password: text }, ({ password }, { me, db, stream }) => {
    requirePassword(me, password)
    // The order matters: the windows must hear of the new token before their streams are closed.
    // The credentials go in between, including the one that this request came with.
    stream.tell(me.id, 'main', 'myTokenRegenerated', undefined)
    db.credentials.deleteWhere(({ userId }) => userId === me.id)
    stream.close(me.id)
  }),

  'i/signin-history': member(paged, (paging, { me, db }) =>
    page(db.signins, paging, ({ userId }) => userId === me.id).map(({ userId, ...signin }) => signin)),

  'i/update-email': member({ password: text, email: text }, ({ password, email }, { me, ...world }) => {
    requirePassword(me, password)
    if (email && !isEmailAddress(email))
      fail('INVALID_EMAIL')
    // An empty address is stored as null. The same address as before keeps its verified state, and
    // any other has to be confirmed anew.
    if (email !== me.email)
      Object.assign(me, { email: email || null, emailVerified: false })
    // Asking again with an address that is still unconfirmed sends another mail with a new code,
    // while a confirmed one gets none.
    if (email && !me.emailVerified) {
      const code = randomText()
      world.db.unverifiedEmails.add({ id: code, userId: me.id, email })
      world.sendMail({ to: email, subject: 'Confirm your address', link: `${world.url}/verify-email/${code}` })
    }
    tellOfAccount(world, me)
  }),

  // The deletion itself never ends here, so whoever changes their mind can still sign in.
  'i/delete-account': member({ password: text }, ({ password }, { me, ...world }) => {
    requirePassword(me, password)
    me.isDeleted = true
    tellOfAccount(world, me)
  }),

  'i/2fa/register': member({ password: text }, ({ password }, { me, url }) => {
    requirePassword(me, password)
    const seed = newSeed()
    // The seed counts only after 'i/2fa/done' has seen a code made from it, so whoever stops
    // halfway can sign in as before. Registering again replaces it, and a restart forgets it.
    newSeeds.set(me.id, seed)
    const issuer = new URL(url).host
    // The label is encoded as a whole, so the colon between host and username becomes %3A. The
    // host includes the port if there is one.
    const address = `otpauth://totp/${encodeURIComponent(`${issuer}:${me.username}`)}?${new URLSearchParams({ secret: seed, issuer })}`
    return { url: address, qr: `data:image/svg+xml;base64,${Buffer.from(renderSVG(address)).toString('base64')}` }
  }),
  'i/2fa/done': member({ token: text }, ({ token }, { me, ...world }) => {
    // Comes before the check, since it throws when too many tries have failed. Wrong codes add to
    // the same count as wrong passwords, and so does a code without a registered seed.
    const refuse = beginTry(me)
    const seed = newSeeds.get(me.id)
    if (!seed || !isOneTimeCode(token, seed))
      return refuse('WRONG_CODE')
    newSeeds.delete(me.id)
    me.secrets.oneTimeSeed = seed
    tellOfAccount(world, me)
  }),
  'i/2fa/unregister': member({ password: text }, ({ password }, { me, ...world }) => {
    requirePassword(me, password)
    // Keys go together with the seed, and without keys a password-less login can't work, so that
    // is switched off too.
    Object.assign(me.secrets, { oneTimeSeed: null, securityKeys: [] })
    me.usePasswordLessLogin = false
    tellOfAccount(world, me)
  }),
  'i/2fa/password-less': member({ value: yesOrNo }, ({ value }, { me, ...world }) => {
    // Switching it on takes at least one key; switching it off is possible at any time.
    if (value && !me.secrets.securityKeys.length)
      fail('NO_SUCH_SECURITY_KEY')
    me.usePasswordLessLogin = value
    tellOfAccount(world, me)
  }),

  'i/2fa/register-key': member({ password: text }, ({ password }, { me }) => {
    requirePassword(me, password)
    return newChallenge(me)
  }),
  'i/2fa/key-done': member({ password: text, name: shortText, challengeId: text, clientDataJSON: text, attestationObject: text }, ({ password, name, challengeId, clientDataJSON, attestationObject }, { me, ...world }) => {
    requirePassword(me, password)
    // The two buffers arrive in different encodings: the client data with one character per byte,
    // the attestation as hex.
    const key = registeredKey(world, me, {
      name,
      challengeId,
      clientData: Buffer.from(clientDataJSON, 'latin1'),
      attestation: Buffer.from(attestationObject, 'hex'),
    }) ?? fail('WRONG_SECURITY_KEY')
    // A key with the same id is replaced rather than listed twice.
    me.secrets.securityKeys = [...me.secrets.securityKeys.filter(({ id }) => id !== key.id), key]
    tellOfAccount(world, me)
  }),
  'i/2fa/remove-key': member({ password: text, credentialId: text }, ({ password, credentialId }, { me, ...world }) => {
    requirePassword(me, password)
    const { securityKeys } = me.secrets
    if (!securityKeys.some(({ id }) => id === credentialId))
      fail('NO_SUCH_SECURITY_KEY')
    me.secrets.securityKeys = securityKeys.filter(({ id }) => id !== credentialId)
    tellOfAccount(world, me)
  }),
}

/** Answers the link of a mail; null when it isn't, or no longer, a valid one. */
export function verifyEmail(world: World, code: string): Person | null {
  const { db } = world
  const mailed = db.unverifiedEmails.get(code)
  const person = db.people.get(mailed?.userId)
  // Covers an unknown code, a person who is gone, and an address that has changed since the mail
  // was sent.
  if (!mailed || !person || person.email !== mailed.email)
    return null
  // All codes of this person go, not just the one used, so opening the link a second time gives
  // null.
  db.unverifiedEmails.deleteWhere(({ userId }) => userId === person.id)
  person.emailVerified = true
  tellOfAccount(world, person)
  return person
}
