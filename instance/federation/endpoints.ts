/*
 * Answers what is known of other instances and lets moderators suspend one or mark its details as
 * refreshed. Stored records hold only what can't be counted; instanceFor adds the counts of
 * people, notes and follows anew for each request. Lists are therefore built in full first, then
 * filtered, sorted and cut to the wanted part. Single instances are looked up by `known`, which
 * refuses unknown hosts.
 */
import type { Answers } from '../endpoint'
import type { World } from '../world'
import type { KnownInstance } from './records'
import type { FederationEndpoints, InstanceOrder } from '@/core/api/endpoints/federation'
import type { FederatedInstance } from '@/core/api/records/federation'
import { moderator, visitor } from '../endpoint'
import { fail } from '../errors'
import { oneOf, optional, orNull, paged, text, wholeFrom, yesOrNo } from '../parameters'
import { addressOf } from '../world'

export { addSamples, tables } from './records'

/**
 * The filters below test only for true, so false asks for the same as leaving the flag out.
 */
const flag = optional(yesOrNo)
const measures = ['pubSub', 'notes', 'users', 'following', 'followers', 'caughtAt', 'lastCommunicatedAt'] as const
/**
 * Gives two orders for each measure, such as '+notes' and '-notes', 14 in all. A measure added
 * above is thereby accepted as a parameter, but valueOf must also be able to read it.
 */
const orders = measures.flatMap((measure): InstanceOrder[] => [`+${measure}`, `-${measure}`])

export const endpoints: Answers<FederationEndpoints> = {
  'stats': visitor({}, (_params, { db }) => ({
    originalUsersCount: db.people.filter(({ host }) => host === null).length,
    originalNotesCount: db.notes.filter(({ userId, deletedAt }) => !deletedAt && db.people.get(userId)?.host === null).length,
  })),

  'federation/stats': visitor({ limit: wholeFrom(1, 100) }, ({ limit }, world) => {
    // Counted once and shared by both rankings, since each instance costs a pass over people,
    // notes and follows.
    const all = [...world.db.instances].map(instance => instanceFor(world, instance))
    // Splits the instances at the limit: with counts of 5, 3 and 1 and a limit of 2, `top` holds
    // the first two and `others` is 1.
    const largest = (key: 'followersCount' | 'followingCount') => {
      const sorted = all.toSorted((a, b) => b[key] - a[key])
      return { top: sorted.slice(0, limit), others: sorted.slice(limit).reduce((sum, instance) => sum + instance[key], 0) }
    }
    // Those with the most followers here are the "sub" side, those who follow the most the "pub"
    // side.
    const [sub, pub] = [largest('followersCount'), largest('followingCount')]
    return { topSubInstances: sub.top, topPubInstances: pub.top, otherFollowersCount: sub.others, otherFollowingCount: pub.others }
  }),

  'federation/show-instance': visitor({ host: text }, ({ host }, world) => instanceFor(world, known(world, host))),

  'federation/instances': visitor({
    ...paged,
    sort: optional(oneOf(orders)),
    host: optional(orNull(text)),
    federating: flag,
    subscribing: flag,
    publishing: flag,
    suspended: flag,
    blocked: flag,
    notResponding: flag,
  }, ({ sort = '+caughtAt', host, limit = 10, offset = 0, ...wanted }, world) =>
    [...world.db.instances]
      .map(instance => instanceFor(world, instance))
      .filter(instance => (!host || instance.host.includes(host.toLowerCase()))
        && (!wanted.federating || instance.followersCount + instance.followingCount > 0)
        && (!wanted.subscribing || instance.followersCount > 0)
        && (!wanted.publishing || instance.followingCount > 0)
        && (!wanted.suspended || instance.isSuspended)
        && (!wanted.blocked || instance.isBlocked)
        && (!wanted.notResponding || instance.isNotResponding))
      .sort(inOrder(sort))
      .slice(offset, offset + limit)),

  'admin/federation/update-instance': moderator({ host: text, isSuspended: yesOrNo }, ({ host, isSuspended }, world) =>
    void (known(world, host).isSuspended = isSuspended)),
  'admin/federation/refresh-remote-instance-metadata': moderator({ host: text }, ({ host }, world) =>
    void (known(world, host).infoUpdatedAt = new Date().toISOString())),
}

function known({ db }: World, host: string): KnownInstance {
  // The stored host is compared as it is, so hosts must be kept in lower case to be found.
  const wanted = host.toLowerCase()
  // The admin endpoints assign to the record returned here, so it has to be the stored one and not
  // a copy.
  return db.instances.find(instance => instance.host === wanted) ?? fail('NO_SUCH_INSTANCE')
}

function instanceFor(world: World, instance: KnownInstance): FederatedInstance {
  const { db } = world
  // Gathers the ids of the people on this host; the counts below are tested against this set.
  const people = new Set(db.people.filter(({ host }) => host === instance.host).map(({ id }) => id))
  // Only follows that cross the instance's border count. If somebody there follows one neighbour
  // on the same host and one person elsewhere, followingCount is 1.
  return {
    ...instance,
    iconUrl: addressOf(world, instance.iconUrl),
    faviconUrl: addressOf(world, instance.faviconUrl),
    isBlocked: world.meta.blockedHosts.includes(instance.host),
    usersCount: people.size,
    notesCount: db.notes.filter(({ userId }) => people.has(userId)).length,
    followingCount: db.follows.filter(({ fromId, toId }) => people.has(fromId) && !people.has(toId)).length,
    followersCount: db.follows.filter(({ fromId, toId }) => people.has(toId) && !people.has(fromId)).length,
  }
}

function inOrder(order: InstanceOrder) {
  const measure = order.slice(1) as typeof measures[number]
  // A plus puts the largest or latest first, a minus the smallest. With '+users', a at 3 and b at
  // 8 give (3 - 8) * -1 = 5, so b comes first.
  const direction = order.startsWith('+') ? -1 : 1
  const valueOf = (instance: FederatedInstance) => {
    switch (measure) {
      case 'pubSub': return instance.followingCount + instance.followersCount
      case 'caughtAt':
      case 'lastCommunicatedAt': return Date.parse(instance[measure])
      // The remaining measures are named after their fields: 'notes' reads notesCount. A measure
      // without such a field needs a case of its own.
      default: return instance[`${measure}Count`]
    }
  }
  return (a: FederatedInstance, b: FederatedInstance) => (valueOf(a) - valueOf(b)) * direction
}
