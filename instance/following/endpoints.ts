/*
 * Handles follows, follow requests, mutes, blocks and reports between the asker and another
 * person. Each relation is a row pointing from `fromId` to `toId`, so the order of the two people
 * decides its meaning. Handlers first look up the other person and check what already stands, then
 * change the tables, and last tell the open windows and add notifications. The helpers at the end
 * are shared, so that a follow ends in the same way whether it is undone, refused by the followee
 * or cut by a block.
 */
import type { Answers } from '../endpoint'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { FollowingEndpoints } from '@/core/api/endpoints/following'
import { member } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { notify, withdrawNotifications } from '../notifications/notifications'
import { page } from '../paging'
import { optional, orNull, paged, text, time } from '../parameters'
import { userLite } from '../users/people'
import { userDetailed } from '../users/profiles'
import { isBlocking, isFollowing } from './relations'

export { tables } from './relations'

export const endpoints: Answers<FollowingEndpoints> = {
  'following/create': member({ userId: text }, ({ userId }, { me, ...world }) => {
    const { db } = world
    const other = requireOther(world, me, userId)
    // A waiting request counts as done too, so asking twice doesn't add a second one.
    if (isFollowing(db, me.id, other.id) || requestBetween(world, me, other))
      fail('ALREADY_DONE')
    // A block in either direction prevents the follow.
    if (isBlocking(db, other.id, me.id) || isBlocking(db, me.id, other.id))
      fail('ACCESS_DENIED')
    // A locked account is followed at once only if it accepts those it follows itself and already
    // follows the asker; otherwise a request is stored.
    if (!other.isLocked || (other.autoAcceptFollowed && isFollowing(db, other.id, me.id)))
      return follow(world, me, other)
    db.followRequests.add({ id: newId(), fromId: me.id, toId: other.id })
    notify(world, other, { type: 'receiveFollowRequest', userId: me.id })
    tellOfRequests(world, other)
  }),

  'following/delete': member({ userId: text }, ({ userId }, { me, ...world }) => {
    const other = requireOther(world, me, userId)
    if (!unfollow(world, me, other))
      fail('NOT_DONE_YET')
  }),

  'following/invalidate': member({ userId: text }, ({ userId }, { me, ...world }) => {
    const other = requireOther(world, me, userId)
    // The roles are swapped compared with 'following/delete': here the asker removes a follower.
    if (!unfollow(world, other, me))
      fail('NOT_DONE_YET')
  }),

  'following/requests/list': member(paged, (paging, { me, ...world }) =>
    page(world.db.followRequests, paging, ({ toId }) => toId === me.id)
      .map(({ id, fromId }) => ({ id, follower: userDetailed(world, world.db.people.get(fromId)!, me) }))),

  'following/requests/accept': member({ userId: text }, ({ userId }, { me, ...world }) => {
    const other = requireOther(world, me, userId)
    // Must come before the follow: it refuses when no request is waiting, so nobody can be made a
    // follower without having asked.
    takeRequest(world, other, me)
    follow(world, other, me)
    notify(world, other, { type: 'followRequestAccepted', userId: me.id })
    tellOfRequests(world, me)
  }),

  'following/requests/reject': member({ userId: text }, ({ userId }, { me, ...world }) => {
    const other = requireOther(world, me, userId)
    takeRequest(world, other, me)
    // No follow existed, but the one who asked hears 'unfollow' so that their button leaves its
    // waiting state.
    tellFollower(world, 'unfollow', other, me)
    tellOfRequests(world, me)
  }),

  'following/requests/cancel': member({ userId: text }, ({ userId }, { me, ...world }) => {
    const other = requireOther(world, me, userId)
    takeRequest(world, me, other)
    tellOfRequests(world, other)
  }),

  'mute/create': member({ userId: text, expiresAt: optional(orNull(time)) }, ({ userId, expiresAt = null }, { me, ...world }) => {
    const other = requireOther(world, me, userId)
    // Removes an earlier mute first, so a new one replaces its end instead of standing beside it.
    world.db.mutes.deleteWhere(({ fromId, toId }) => fromId === me.id && toId === other.id)
    // Null means a mute without end. A time already past adds no row, and so merely lifts the
    // earlier mute.
    if (expiresAt === null || expiresAt > Date.now())
      world.db.mutes.add({ id: newId(), fromId: me.id, toId: other.id, expiresAt })
  }),
  'mute/delete': member({ userId: text }, ({ userId }, { me, db }) => {
    // deleteWhere gives the number of deleted rows, and 0 means that there was no mute to lift.
    if (!db.mutes.deleteWhere(({ fromId, toId }) => fromId === me.id && toId === userId))
      fail('NOT_DONE_YET')
  }),

  'mute/list': member(paged, (paging, { me, ...world }) =>
    page(world.db.mutes, paging, ({ fromId }) => fromId === me.id)
      .map(({ id, toId }) => ({ id, mutee: userLite(world, world.db.people.get(toId)!) }))),
  'blocking/list': member(paged, (paging, { me, ...world }) =>
    page(world.db.blocks, paging, ({ fromId }) => fromId === me.id)
      .map(({ id, toId }) => ({ id, blockee: userLite(world, world.db.people.get(toId)!) }))),

  'blocking/create': member({ userId: text }, ({ userId }, { me, ...world }) => {
    const other = requireOther(world, me, userId)
    if (isBlocking(world.db, me.id, other.id))
      fail('ALREADY_DONE')
    world.db.blocks.add({ id: newId(), fromId: me.id, toId: other.id })
    // Both directions are cut. Where no follow existed, unfollow does nothing, so its answer isn't
    // needed.
    unfollow(world, me, other)
    unfollow(world, other, me)
    // Matches requests both ways. Nobody can block themselves, so a row whose two ends are both
    // among these two people lies between them.
    world.db.followRequests.deleteWhere(({ fromId, toId }) => [fromId, toId].every(id => id === me.id || id === other.id))
    tellOfRequests(world, me)
  }),
  'blocking/delete': member({ userId: text }, ({ userId }, { me, db }) => {
    if (!db.blocks.deleteWhere(({ fromId, toId }) => fromId === me.id && toId === userId))
      fail('NOT_DONE_YET')
  }),

  'users/report-abuse': member({ userId: text, comment: text }, ({ userId, comment }, { me, ...world }) => {
    const other = requireOther(world, me, userId)
    // Trimming serves only the check for blank text; the comment is stored as it was written.
    if (!comment.trim())
      fail('INVALID_PARAM', { param: 'comment' })
    world.db.abuseReports.add({ id: newId(), userId: me.id, targetId: other.id, comment, isResolved: false, forwarded: false })
  }),
}

function requireOther({ db }: World, me: Person, userId: string): Person {
  const other = db.people.get(userId) ?? fail('NO_SUCH_USER')
  // Refuses the asker's own id, so the handlers can rely on two different people.
  return other.id === me.id ? fail('ACCESS_DENIED') : other
}

/**
 * Adds the row without looking for an existing follow or a block; callers have to check that
 * beforehand.
 */
export function follow(world: World, follower: Person, followee: Person) {
  world.db.follows.add({ id: newId(), fromId: follower.id, toId: followee.id })
  tellFollower(world, 'follow', follower, followee)
  notify(world, followee, { type: 'follow', userId: follower.id })
}

/**
 * Tells the follower only when a row was really deleted, and returns whether that was so, which
 * lets callers decide if nothing to undo is an error.
 */
function unfollow(world: World, follower: Person, followee: Person): boolean {
  const wasFollowing = world.db.follows.deleteWhere(({ fromId, toId }) => fromId === follower.id && toId === followee.id) > 0
  if (wasFollowing)
    tellFollower(world, 'unfollow', follower, followee)
  return wasFollowing
}

function requestBetween({ db }: World, asking: Person, asked: Person) {
  return db.followRequests.find(({ fromId, toId }) => fromId === asking.id && toId === asked.id)
}

/**
 * Takes the request away together with its notification, so the person asked isn't left with one
 * that can no longer be answered.
 */
function takeRequest(world: World, asking: Person, asked: Person) {
  world.db.followRequests.delete((requestBetween(world, asking, asked) ?? fail('NOT_DONE_YET')).id)
  withdrawNotifications(world, ({ type, userId, notifieeId }) =>
    type === 'receiveFollowRequest' && userId === asking.id && notifieeId === asked.id)
}

/** Follow buttons settle by this: every window of the one who follows hears how things now stand. */
function tellFollower(world: World, event: 'follow' | 'unfollow', follower: Person, followee: Person) {
  // The followee is described as the follower sees them, and it is the follower's stream that
  // receives it.
  world.stream.tell(follower.id, 'main', event, userDetailed(world, followee, follower))
}

/**
 * Looks at the table as it is now, so it must be called after a request is added or removed. If
 * one of two requests is accepted, the answer is still true.
 */
function tellOfRequests({ db, stream }: World, person: Person) {
  stream.tell(person.id, 'main', 'meUpdated', {
    hasPendingReceivedFollowRequest: db.followRequests.find(({ toId }) => toId === person.id) !== undefined,
  })
}
