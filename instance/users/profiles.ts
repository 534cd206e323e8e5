/*
 * Builds the full view of a person and, on top of it, the account as its owner sees it. The full
 * view begins with the short one, adds profile and counts, and ends with what depends on the
 * viewer: moderators get a drive setting, and signed-in viewers get their relation to the person.
 * The owner's view adds settings and unread marks. Counts and marks are worked out from the tables
 * at each call, so there is no stored total to keep in step.
 */
import type { Database } from '../database'
import type { World } from '../world'
import type { Person } from './records'
import type { OwnAccount } from '@/core/api/records/account'
import type { TextEmoji, UserDetailed, UserRelation } from '@/core/api/records/user'
import { hasUnreadAntenna } from '../antennas/antennas'
import { avatarDecorationLimit } from '../decorations/placements'
import { emojisIn } from '../emojis/emojis'
import { isBlocking, isFollowing, isMuting } from '../following/relations'
import { integrationsOf } from '../integrations/integrations'
import { hasUnreadMessages } from '../messaging/messages'
import { hasUnreadAnnouncement } from '../meta/endpoints'
import { noteFor } from '../notes/noteView'
import { hasUnreadNotification } from '../notifications/notifications'
import { addressOf } from '../world'
import { userLite } from './people'

/**
 * With me as null the view is that of a visitor, without relation or moderation fields. The pinned
 * notes depend on me as well: those that noteFor does not give are left out.
 */
export function userDetailed(world: World, person: Person, me: Person | null): UserDetailed {
  const { db } = world
  // The emojis must stand after the spread, as they replace the shorter set from userLite, which
  // looks at the name alone. lastActiveAt is left out for people who hide their status, since it
  // would tell as much.
  return {
    ...userLite(world, person),
    emojis: emojisOfProfile(world, person),
    description: person.description,
    bannerUrl: addressOf(world, person.bannerUrl),
    location: person.location,
    birthday: person.birthday,
    fields: person.fields,
    createdAt: person.createdAt,
    ...(person.hideOnlineStatus ? {} : { lastActiveAt: person.lastActiveAt }),
    userNumber: person.userNumber,
    notesCount: db.notes.filter(note => note.userId === person.id && !note.deletedAt).length,
    followingCount: db.follows.filter(follow => follow.fromId === person.id).length,
    followersCount: db.follows.filter(follow => follow.toId === person.id).length,
    pinnedNotes: person.pinnedNoteIds.flatMap(id => noteFor(world, id, me) ?? []),
    isLocked: person.isLocked,
    publicReactions: person.publicReactions,
    profileCss: person.profileCss,
    isSilenced: person.isSilenced,
    isSuspended: person.isSuspended,
    twoFactorEnabled: hasSecondFactor(person),
    securityKeys: person.secrets.securityKeys.length > 0,
    usePasswordLessLogin: person.usePasswordLessLogin,
    ...(person.host === null ? {} : { url: `https://${person.host}/@${person.username}`, uri: `https://${person.host}/users/${person.id}`, lastFetchedAt: person.lastFetchedAt ?? person.createdAt }),
    ...(me?.isAdmin || me?.isModerator ? { driveCapacityOverrideMb: db.moderationNotes.get(person.id)?.overrideMb ?? null } : {}),
    ...(me ? relation(db, me, person) : {}),
  }
}

/**
 * Either a seed for one-time codes or at least one security key is enough; a password alone is not
 * a second factor.
 */
export function hasSecondFactor({ secrets }: Person): boolean {
  return secrets.oneTimeSeed !== null || secrets.securityKeys.length > 0
}

function emojisOfProfile(world: World, person: Person): TextEmoji[] {
  return emojisIn(world, [person.name, person.description, ...person.fields.flatMap(field => [field.name, field.value])], person.host)
}

/**
 * The order of the ids gives the direction: the first one follows, mutes or blocks the second.
 * That is why isFollowed and isBlocked swap them.
 */
function relation(db: Database, me: Person, other: Person): UserRelation {
  return {
    isFollowing: isFollowing(db, me.id, other.id),
    hasPendingFollowRequestFromYou: db.followRequests.find(({ fromId, toId }) => fromId === me.id && toId === other.id) !== undefined,
    isFollowed: isFollowing(db, other.id, me.id),
    isMuted: isMuting(db, me.id, other.id),
    isBlocking: isBlocking(db, me.id, other.id),
    isBlocked: isBlocking(db, other.id, me.id),
  }
}

/** Shows an account as it is now in all its windows. */
export function tellOfAccount(world: World, me: Person): OwnAccount {
  // Reads the account at the moment of the call, so a change has to be stored before this is
  // called, or the windows would be told the old state. The same object is returned for use as an
  // answer.
  const account = ownAccount(world, me)
  world.stream.tell(me.id, 'main', 'meUpdated', account)
  return account
}

export function ownAccount(world: World, me: Person): OwnAccount {
  const { db } = world
  // Keeps the secrets out of the answer. lastActiveAt comes back through userDetailed, but only if
  // the person does not hide their status.
  const { secrets, song, lastActiveAt, ...settings } = me
  const unread = db.unreadNotes.filter(({ userId }) => userId === me.id)
  // The detailed view is spread over the raw settings so that its finished addresses win over the
  // stored ones. It is asked for with null, which leaves out a relation of the account to itself.
  // Of each security key only id, name and last use go out, and a key never used shows the
  // account's creation time.
  return {
    ...settings,
    ...userDetailed(world, me, null),
    securityKeysList: secrets.securityKeys.map(({ id, name, lastUsed = me.createdAt }) => ({ id, name, lastUsed })),
    integrations: integrationsOf(world, me.id),
    policies: { avatarDecorationLimit },
    hasPendingReceivedFollowRequest: db.followRequests.find(({ toId }) => toId === me.id) !== undefined,
    hasUnreadNotification: hasUnreadNotification(db, me),
    hasUnreadMentions: unread.some(({ isDirect }) => !isDirect),
    hasUnreadSpecifiedNotes: unread.some(({ isDirect }) => isDirect),
    hasUnreadMessagingMessage: hasUnreadMessages(db, me),
    hasUnreadAntenna: hasUnreadAntenna(db, me),
    hasUnreadAnnouncement: hasUnreadAnnouncement(db, me.id),
    hasUnreadChannel: false,
  }
}
