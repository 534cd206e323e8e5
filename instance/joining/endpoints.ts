/*
 * Answers the requests by which people join: checking names and addresses, signing up, adding
 * second accounts, inviting and resetting passwords. A sign-up either creates the person at once
 * or waits in a table under a random code that is mailed out and later handed back; password
 * resets use a mailed token in the same way. The handlers lean on fail to end the request, so the
 * checks stand before the writes they guard. An invitation code is simply the id of the person who
 * invites.
 */
import type { Answers } from '../endpoint'
import type { Refusal } from '../errors'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { CaptchaAnswers } from '@/core/api/endpoints/account'
import type { JoiningEndpoints } from '@/core/api/endpoints/joining'
import { hashOfPassword, isPassword, randomText } from '../account/credentials'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { follow } from '../following/endpoints'
import { isFollowing } from '../following/relations'
import { newId } from '../ids'
import { notify } from '../notifications/notifications'
import { oneOf, optional, orNull, text } from '../parameters'
import { beginTry } from '../security/tries'
import { Table } from '../table'
import { createPerson, findPerson, issueCredential, userLite } from '../users/people'

/**
 * Counted per owner and compared with >=, so an owner with five is refused a sixth.
 */
const mostSecondAccounts = 5

/**
 * The id of a row is what it is looked up by: the mailed code for a sign-up, the mailed token for
 * a reset, and the new account's own id for a second account.
 */
export function tables() {
  return {
  /** sign-ups that wait for their mail's link, by code */
    pendingSignups: new Table<{ id: string, username: string, passwordHash: string, email: string }>(),
    acceptedInvitations: new Table<{ id: string, userId: string, inviterId: string }>(),
    secondAccounts: new Table<{ id: string, ownerId: string }>(),
    passwordResets: new Table<{ id: string, userId: string }>(),
  }
}

export const endpoints: Answers<JoiningEndpoints> = {
  'username/available': visitor({ username: text }, ({ username }, world) => ({ available: isUsername(username) && isFree(world, username) })),

  'email-address/available': visitor({ emailAddress: text }, ({ emailAddress }, { db }) => {
    const reason = !isEmailAddress(emailAddress)
      ? 'format'
      : db.people.find(({ email }) => email?.toLowerCase() === emailAddress.toLowerCase()) ? 'used' : null
    return { available: reason === null, reason }
  }),

  'signup': visitor({ 'username': text, 'password': text, 'emailAddress': optional(text), 'invitationCode': optional(orNull(text)), 'hcaptcha-response': optional(orNull(text)), 'g-recaptcha-response': optional(orNull(text)) }, (params, world) => {
    const { meta, db, url } = world
    const { username, password, emailAddress = '', invitationCode } = params
    requireFreeName(world, username)
    if (!password)
      fail('INVALID_PARAM', { param: 'password' })
    requireCaptchas(world, params)
    if (meta.disableRegistration && !db.people.get(invitationCode))
      fail('INVITATION_REQUIRED')
    // An empty address passes when none is required, but one that is given must be well formed
    // either way.
    if ((emailAddress || meta.emailRequiredForSignup) && !isEmailAddress(emailAddress))
      fail('INVALID_EMAIL')
    // Without a required address the account exists as soon as this answers, and a code that names
    // nobody is ignored here. Otherwise nobody is created until the mailed code comes back.
    if (!meta.emailRequiredForSignup) {
      const person = createPerson(world, { username, password, email: emailAddress || null })
      const inviter = db.people.get(invitationCode)
      if (inviter)
        acceptInvitation(world, person, inviter)
      return
    }
    const code = randomText()
    // Only the hash waits in the table, which is why it is put on the person directly once the
    // code is handed in.
    db.pendingSignups.add({ id: code, username, passwordHash: hashOfPassword(password), email: emailAddress })
    world.sendMail({ to: emailAddress, subject: 'Complete your sign-up', link: `${url}/signup-complete/${code}` })
  }),

  'signup-pending': visitor({ code: text }, ({ code }, world) => {
    const { db } = world
    const pending = db.pendingSignups.get(code) ?? fail('INVALID_CODE')
    // The code is spent before anything else can fail, so it works once, even if the name turns
    // out to be gone.
    db.pendingSignups.delete(code)
    // Waiting sign-ups don't reserve their name, since isFree looks at existing people only;
    // somebody else may have taken it meanwhile.
    requireFreeName(world, pending.username)
    const person = createPerson(world, { username: pending.username, email: pending.email, emailVerified: true })
    person.secrets.passwordHash = pending.passwordHash
    return { i: issueCredential(db, person.id) }
  }),

  'i/gen-alt': member({ altUsername: text, password: text }, ({ altUsername, password }, { me, ...world }) => {
    const { db } = world
    // The try is opened before the password is compared, and a wrong password goes through the
    // refuse it returned instead of through fail.
    const refuse = beginTry(me)
    if (!isPassword(password, me.secrets.passwordHash))
      refuse('WRONG_PASSWORD_FOR_ALT')
    requireFreeName(world, altUsername, 'ALT_USERNAME_TAKEN')
    if (db.secondAccounts.filter(({ ownerId }) => ownerId === me.id).length >= mostSecondAccounts)
      fail('TOO_MANY_ALTS')
    db.secondAccounts.add({ id: createPerson(world, { username: altUsername, password }).id, ownerId: me.id })
  }),

  'invitations/validate': visitor({ inviteCode: text }, ({ inviteCode }, world) => {
    const inviter = world.db.people.get(inviteCode)
    // An unusable code is an ordinary answer here, not a failure, so the client can show it.
    return inviter && !inviter.host && !inviter.isSuspended
      ? { isValid: true, invitation: { inviter: userLite(world, inviter) } }
      : { isValid: false, error: 'Invitation not found' }
  }),

  'invitations/accept': member({ inviteCode: text, isNewSignup: oneOf([true]) }, ({ inviteCode }, { me, ...world }) => {
    const host = world.db.people.get(inviteCode) ?? fail('INVITATION_REQUIRED')
    if (host.id === me.id)
      fail('INVITATION_REQUIRED')
    // One invitation per person, whoever sent it. Joining through a code at sign-up writes the
    // same kind of row, so such a person can't accept another later.
    if (world.db.acceptedInvitations.find(({ userId }) => userId === me.id))
      fail('ALREADY_DONE')
    acceptInvitation(world, me, host)
  }),

  // The answer is the same whether or not there is such an account.
  'request-reset-password': visitor({ username: text, email: text }, ({ username, email }, { db, url, sendMail }) => {
    const person = findPerson(db, username)
    // Name and address must belong together, ignoring case. A mismatch ends without a word, which
    // keeps the answer the same.
    if (!person?.email || person.email.toLowerCase() !== email.toLowerCase())
      return
    const token = randomText()
    db.passwordResets.add({ id: token, userId: person.id })
    sendMail({ to: person.email, subject: 'Choose a new password', link: `${url}/reset-password/${token}` })
  }),

  'reset-password': visitor({ token: text, password: text }, ({ token, password }, { db }) => {
    const person = db.people.get(db.passwordResets.get(token)?.userId) ?? fail('INVALID_CODE')
    // An empty password is refused while the token is still stored, so the same link can be tried
    // again.
    if (!password)
      fail('INVALID_PARAM', { param: 'password' })
    person.secrets.passwordHash = hashOfPassword(password)
    // Drops every token of this person, not just the one used: after two requests, using either
    // mail ends both links.
    db.passwordResets.deleteWhere(({ userId }) => userId === person.id)
    db.samplePasswords.deleteWhere(({ username }) => username === person.username)
  }),
}

/** Whoever came by an invitation and the one who sent it know each other from the start. */
function acceptInvitation(world: World, person: Person, inviter: Person) {
  world.db.acceptedInvitations.add({ id: newId(), userId: person.id, inviterId: inviter.id })
  // A member who accepts later may follow the inviter already; the inviter is notified in both
  // cases.
  if (!isFollowing(world.db, person.id, inviter.id))
    follow(world, person, inviter)
  notify(world, inviter, { type: 'invitationAccepted', userId: person.id })
}

function isUsername(name: string): boolean {
  // One to twenty ASCII letters, digits or underscores: ann_b passes, ann-b and an empty name
  // don't.
  return /^\w{1,20}$/.test(name)
}

function isFree({ db }: World, username: string): boolean {
  return findPerson(db, username) === undefined
}

/**
 * The shape comes first, so a malformed name gives INVALID_USERNAME whatever refusal the caller
 * chose for a taken one.
 */
export function requireFreeName(world: World, username: string, refusal: Refusal = 'USERNAME_TAKEN') {
  if (!isUsername(username))
    fail('INVALID_USERNAME')
  if (!isFree(world, username))
    fail(refusal)
}

export function isEmailAddress(text: string): boolean {
  return /^[^\s@\p{Cc}]+@[^\s@.\p{Cc}]+(?:\.[^\s@.\p{Cc}]+)+$/u.test(text)
}

function requireCaptchas({ meta }: World, answers: Partial<CaptchaAnswers>) {
  // Each captcha matters only while it is enabled; with both enabled both answers are needed, and
  // null or an empty text counts as none.
  if ((meta.enableHcaptcha && !answers['hcaptcha-response']) || (meta.enableRecaptcha && !answers['g-recaptcha-response']))
    fail('CAPTCHA_REQUIRED')
}
