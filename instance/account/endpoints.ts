/*
 * Lets members read and change their own account, and lets visitors sign in. Changes are written
 * straight onto `me`: what needs checking or turning into something else is handled first, the
 * rest is merged as it came. Signing in goes from name to password to suspension to second factor,
 * and a credential is issued only at the end. Somebody with a security key may need two requests:
 * the first is answered with a challenge, the second brings the proof.
 */
import type { Answers } from '../endpoint'
import type { Refusal } from '../errors'
import type { Forms } from '../parameters'
import type { AccountChanges, AccountEndpoints, SecurityKeyProof } from '@/core/api/endpoints/account'
import { ffVisibility } from '@/core/api/vocabularies'
import { checkWordMute } from '@/notes/card/wordMute'
import { placementsFor } from '../decorations/placements'
import { ownFile } from '../drive/drive'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { isListed } from '../notes/noteView'
import { ownPage } from '../pages/records'
import { either, listOf, number, oneOf, optional, orNull, recordOf, shortText, text, yesOrNo } from '../parameters'
import { isProven, newChallenge } from '../security/securityKeys'
import { beginTry } from '../security/tries'
import { findPerson, issueCredential } from '../users/people'
import { hasSecondFactor, ownAccount, tellOfAccount } from '../users/profiles'
import { isOneTimeCode, isPassword } from './credentials'

/** null empties it; what can't be empty stays as it was */
const changes: Forms<AccountChanges> = {
  name: optional(orNull(shortText)),
  description: optional(orNull(text)),
  location: optional(orNull(shortText)),
  birthday: optional(orNull(shortText)),
  fields: optional(listOf(recordOf({ name: shortText, value: shortText }))),
  avatarId: optional(orNull(text)),
  bannerId: optional(orNull(text)),
  lang: optional(orNull(text)),
  profileCss: optional(orNull(text)),
  isBot: optional(yesOrNo),
  isCat: optional(yesOrNo),
  showTimelineReplies: optional(yesOrNo),
  alwaysMarkNsfw: optional(yesOrNo),
  autoSensitive: optional(yesOrNo),
  isLocked: optional(yesOrNo),
  autoAcceptFollowed: optional(yesOrNo),
  publicReactions: optional(yesOrNo),
  ffVisibility: optional(oneOf(ffVisibility)),
  hideOnlineStatus: optional(yesOrNo),
  noCrawle: optional(yesOrNo),
  isExplorable: optional(yesOrNo),
  mutedWords: optional(listOf(either(text, listOf(text)))),
  mutingNotificationTypes: optional(listOf(shortText)),
  emailNotificationTypes: optional(listOf(shortText)),
  receiveAnnouncementEmail: optional(yesOrNo),
  injectFeaturedNote: optional(yesOrNo),
  lastfmUsername: optional(orNull(shortText)),
  pinnedPageId: optional(orNull(text)),
  mutedInstances: optional(listOf(shortText)),
  avatarDecorations: optional(listOf(recordOf({
    id: text,
    url: text,
    angle: optional(number),
    flipH: optional(yesOrNo),
    offsetX: optional(number),
    offsetY: optional(number),
  }))),
}

export const endpoints: Answers<AccountEndpoints> = {
  'i': member({}, (_params, { me, ...world }) => {
    // Asking for one's own account counts as being active, so the time is set before the answer is
    // built.
    me.lastActiveAt = new Date().toISOString()
    return ownAccount(world, me)
  }),

  'i/get-word-muted-notes-count': member({}, (_params, { me, db }) => ({
    count: db.notes.filter(note => checkWordMute(note, me, me.mutedWords) && isListed(db, note, me)).length,
  })),

  'i/update': member(changes, ({ avatarId, bannerId, avatarDecorations, ...others }, { me, ...world }) => {
    // Decorations and pictures are taken out of `others` because what is stored differs from what
    // is sent. An empty list is truthy, so it goes through here as well.
    if (avatarDecorations)
      me.avatarDecorations = placementsFor(world.db, me, avatarDecorations)
    // The page itself isn't kept: the call stands here so that the id is looked at before it is
    // stored with the others. Null skips it, so a pin can be taken off.
    if (others.pinnedPageId)
      ownPage(world.db, me, others.pinnedPageId)
    // Null gives null, which takes the picture away. A file has to be an image: `image/png` gives
    // its address, `video/mp4` is refused.
    const pictureOf = (fileId: string | null) => {
      const file = fileId === null ? null : ownFile(world.db, me, fileId)
      if (file && !file.type.startsWith('image/'))
        fail('INVALID_PARAM')
      return file?.url ?? null
    }
    // Undefined means that nothing was sent and the picture stays; null clears id and address
    // together. The blurhash described the former picture, so it goes too. `pictureOf` runs before
    // the assignment, so a refused file leaves the avatar as it was.
    if (avatarId !== undefined)
      Object.assign(me, { avatarId, avatarUrl: pictureOf(avatarId), avatarBlurhash: null })
    if (bannerId !== undefined)
      Object.assign(me, { bannerId, bannerUrl: pictureOf(bannerId) })
    // Everything left is stored under its own name, the page checked above included.
    Object.assign(me, others)
    // This comes last, so that it works from the changed person.
    return tellOfAccount(world, me)
  }),

  'signin': visitor({ 'username': text, 'password': text, 'token': optional(text), 'hcaptcha-response': optional(orNull(text)), 'g-recaptcha-response': optional(orNull(text)), 'signature': optional(text), 'authenticatorData': optional(text), 'clientDataJSON': optional(text), 'credentialId': optional(text), 'challengeId': optional(text) }, (params, world) => {
    const { username, password, token } = params
    const person = findPerson(world.db, username) ?? fail('NO_SUCH_USER')
    // The try begins before any secret is compared, and `refuse` ends it through the function
    // returned here.
    const refuseTry = beginTry(person)
    const record = (success: boolean) => {
      world.db.signins.add({ id: newId(), userId: person.id, success, ip: world.ip, createdAt: new Date().toISOString() })
    }
    // The failure is recorded first: `refuseTry` doesn't return, so nothing after it would run.
    const refuse = (code: Refusal): never => {
      record(false)
      return refuseTry(code)
    }

    const { passwordHash, oneTimeSeed, securityKeys } = person.secrets
    // Going without a password takes both the setting and a key. With the setting on and no key
    // left, the password is needed again.
    const needsPassword = !(person.usePasswordLessLogin && securityKeys.length > 0)
    if (needsPassword && !isPassword(password, passwordHash))
      refuse('WRONG_PASSWORD')
    // Where a password is needed, only somebody who knows it gets as far as learning of the
    // suspension. `fail` instead of `refuse` means that no failed sign-in is recorded.
    if (person.isSuspended)
      fail('SUSPENDED')

    // A key's proof goes before a code if both are sent.
    if (hasSecondFactor(person)) {
      if (params.credentialId !== undefined) {
        if (!isProven(world, person, params as SecurityKeyProof))
          refuse('WRONG_SECURITY_KEY')
      }
      else if (token != null) {
        // Without its password an account is only as safe as the key: a code alone doesn't do.
        if (!isPassword(password, passwordHash) || !oneTimeSeed || !isOneTimeCode(token, oneTimeSeed))
          refuse('WRONG_CODE')
      }
      else if (securityKeys.length) {
        // Neither proof nor code came, but there are keys: the answer holds a challenge and the
        // key ids, and no credential. The sign-in is still open, so neither success nor failure is
        // recorded.
        return { ...newChallenge(person), securityKeys: securityKeys.map(({ id }) => ({ id })) }
      }
      else {
        // Without keys there is nothing to challenge, so a missing code counts as a wrong one.
        refuse('WRONG_CODE')
      }
    }
    // Refusals throw, so this is reached only when every proof that was needed has held.
    record(true)
    return { id: person.id, i: issueCredential(world.db, person.id) }
  }),
}
