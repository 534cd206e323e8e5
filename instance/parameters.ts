import type { Endpoint, Endpoints } from '@/core/api/endpoints'
import { ffVisibility, noteVisibilities } from '@/core/api/vocabularies'
import { fail } from './errors'

type Check = (value: unknown) => boolean

const text: Check = value => typeof value === 'string'
const number: Check = value => Number.isFinite(value)
const whole: Check = value => Number.isSafeInteger(value)
const yesOrNo: Check = value => typeof value === 'boolean'
const record: Check = value => typeof value === 'object' && value !== null && !Array.isArray(value)
const anything: Check = () => true
const listOf = (check: Check): Check => value => Array.isArray(value) && value.every(check)
const oneOf = (options: readonly unknown[]): Check => value => options.includes(value)
const either = (...checks: Check[]): Check => value => checks.some(check => check(value))

type NamesIn<T> = T extends unknown ? string extends keyof T ? never : keyof T : never
type ParameterName = { [E in Endpoint]: NamesIn<Endpoints[E]['params']> }[Endpoint]

/** A parameter's name means the same at every endpoint, so its form is told once. Null counts as left out. */
const forms: Record<ParameterName, Check> = {
  '_cacheKey_': either(number, text),
  'alwaysMarkNsfw': yesOrNo,
  'antennaId': text,
  'appVersion': text,
  'auth': text,
  'authenticatorData': text,
  'autoAcceptFollowed': yesOrNo,
  'autoSensitive': yesOrNo,
  'avatarId': text,
  'bannerId': text,
  'birthday': text,
  'channelId': text,
  'choice': whole,
  'clientDataJSON': text,
  'clipId': text,
  'code': text,
  'comment': text,
  'contentId': text,
  'context': record,
  'credentialId': text,
  'challengeId': text,
  'cw': text,
  'depth': whole,
  'description': text,
  'detail': yesOrNo,
  'deviceId': text,
  'duration': number,
  'email': text,
  'emailAddress': text,
  'endpoint': text,
  'excludeNsfw': yesOrNo,
  'excludeTypes': listOf(text),
  'expiresAt': number,
  'feedbackType': text,
  'ffVisibility': oneOf(ffVisibility),
  'fields': listOf(record),
  'fileId': text,
  'fileIds': listOf(text),
  'fileType': listOf(text),
  'folderId': text,
  'g-recaptcha-response': text,
  'groupId': text,
  'hcaptcha-response': text,
  'hideOnlineStatus': yesOrNo,
  'host': text,
  'includeReplies': yesOrNo,
  'includeTypes': listOf(text),
  'interactionType': text,
  'invitationCode': text,
  'invitationId': text,
  'inviteCode': text,
  'isBot': yesOrNo,
  'isCat': yesOrNo,
  'isExplorable': yesOrNo,
  'isLocked': yesOrNo,
  'isNewSignup': yesOrNo,
  'isPublic': yesOrNo,
  'isSensitive': yesOrNo,
  'key': text,
  'lang': text,
  'limit': whole,
  'listId': text,
  'localOnly': yesOrNo,
  'location': text,
  'marker': text,
  'mutedWords': listOf(either(text, listOf(text))),
  'name': text,
  'noCrawle': yesOrNo,
  'noteId': text,
  'notificationIds': listOf(text),
  'offset': whole,
  'parentId': text,
  'password': text,
  'platform': text,
  'poll': value => record(value) && listOf(text)((value as { choices: unknown }).choices)
    && ['expiresAt', 'expiredAfter'].every(end => either(number, oneOf([null, undefined]))((value as Record<string, unknown>)[end])),
  'profileCss': text,
  'pruffoFor': text,
  'publickey': text,
  'publicReactions': yesOrNo,
  'query': text,
  'reaction': text,
  'reactionType': text,
  'reason': text,
  'renoteId': text,
  'replyId': text,
  'scope': listOf(text),
  'severity': text,
  'showTimelineReplies': yesOrNo,
  'signals': listOf(record),
  'signature': text,
  'sinceId': text,
  'span': oneOf(['day', 'hour']),
  'state': text,
  'targetLang': text,
  text,
  'timeframe': text,
  'token': text,
  'type': text,
  'unreadOnly': yesOrNo,
  'untilDate': number,
  'untilId': text,
  'uri': text,
  'url': text,
  'userId': text,
  'userIds': listOf(text),
  'username': text,
  'value': anything,
  'visibility': oneOf([...noteVisibilities, ...ffVisibility]),
  'visibleUserIds': listOf(text),
  'withFiles': yesOrNo,
}

/** Whoever asks may send anything: handlers see only values of the right form. */
export function checkParameters(params: Record<string, unknown>) {
  for (const [name, value] of Object.entries(params)) {
    const hasRightForm = Object.hasOwn(forms, name) ? forms[name as ParameterName] : undefined
    if (value !== null && hasRightForm && !hasRightForm(value))
      fail('INVALID_PARAM', { param: name })
  }
}
