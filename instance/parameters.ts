import type { Endpoint, Endpoints } from '@/core/api/endpoints'
import { ffVisibility, noteVisibilities } from '@/core/api/vocabularies'
import { fail } from './errors'

type Check = (value: unknown) => boolean

const text: Check = value => typeof value === 'string'
/** for what stands in lists, where one person's long text would be in everybody's way */
const shortText: Check = value => typeof value === 'string' && value.length <= 1000
const number: Check = value => Number.isFinite(value)
/** milliseconds, as a moment or a length: the sum of two is still a date */
const time: Check = value => typeof value === 'number' && Math.abs(value) < 4e15
const whole: Check = value => Number.isSafeInteger(value)
const yesOrNo: Check = value => typeof value === 'boolean'
const record: Check = value => typeof value === 'object' && value !== null && !Array.isArray(value)
function recordOf(parts: Record<string, Check>): Check {
  return value =>
    record(value) && Object.entries(parts).every(([name, check]) => check((value as Record<string, unknown>)[name]))
}
const anything: Check = () => true
const listOf = (check: Check): Check => value => Array.isArray(value) && value.every(check)
const oneOf = (options: readonly unknown[]): Check => value => options.includes(value)
const optional = (check: Check): Check => value => value == null || check(value)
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
  'birthday': shortText,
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
  'expiresAt': time,
  'feedbackType': text,
  'ffVisibility': oneOf(ffVisibility),
  'fields': listOf(recordOf({ name: shortText, value: shortText })),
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
  'location': shortText,
  'marker': text,
  'mutedWords': listOf(either(text, listOf(text))),
  'name': shortText,
  'noCrawle': yesOrNo,
  'noteId': text,
  'notificationIds': listOf(text),
  'offset': whole,
  'parentId': text,
  'password': text,
  'platform': text,
  'poll': recordOf({ choices: listOf(text), multiple: optional(yesOrNo), expiresAt: optional(time), expiredAfter: optional(time) }),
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
  'untilDate': time,
  'untilId': text,
  'uri': text,
  'url': text,
  'userId': text,
  'userIds': listOf(text),
  'username': text,
  'value': anything,
  'visibility': oneOf(noteVisibilities),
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
