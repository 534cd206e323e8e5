// Fixed lists of identifiers that the server's API takes and returns; screens offer them in this order.

export const notificationTypes = [
  'follow',
  'mention',
  'reply',
  'renote',
  'quote',
  'reaction',
  'pollVote',
  'pollEnded',
  'receiveFollowRequest',
  'followRequestAccepted',
  'groupInvited',
  'app',
] as const
/**
 * `as const` keeps each entry a literal, so this type is the union of the names above, and a name
 * added to the list joins the type without a second edit.
 */
export type NotificationType = typeof notificationTypes[number]

export const noteVisibilities = ['public', 'home', 'followers', 'specified'] as const
export type NoteVisibility = typeof noteVisibilities[number]

export const antennaSources = ['all', 'users', 'list', 'group'] as const
export type AntennaSource = typeof antennaSources[number]

export const webhookEvents = ['follow', 'followed', 'note', 'reply', 'renote', 'reaction', 'mention'] as const
export type WebhookEvent = typeof webhookEvents[number]

/** who may see whom somebody follows, and who follows them */
export const ffVisibility = ['public', 'followers', 'private'] as const
export type FfVisibility = typeof ffVisibility[number]

/**
 * Not every subject has both halves: notes and votes have only a `write:` entry, so a `read:` name
 * can't be derived from a `write:` one.
 */
export const permissions = [
  'read:account',
  'write:account',
  'read:blocks',
  'write:blocks',
  'read:drive',
  'write:drive',
  'read:favorites',
  'write:favorites',
  'read:following',
  'write:following',
  'read:messaging',
  'write:messaging',
  'read:mutes',
  'write:mutes',
  'write:notes',
  'read:notifications',
  'write:notifications',
  'read:reactions',
  'write:reactions',
  'write:votes',
  'read:pages',
  'write:pages',
  'write:page-likes',
  'read:page-likes',
  'read:user-groups',
  'write:user-groups',
  'read:channels',
  'write:channels',
  'read:gallery',
  'write:gallery',
  'read:gallery-likes',
  'write:gallery-likes',
] as const
/**
 * Types are gone at run time: text that comes from outside has to be looked up in `permissions`
 * itself before it counts as one.
 */
export type Permission = typeof permissions[number]
