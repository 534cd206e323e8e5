/*
 * Gives the staff a filtered, sorted page of the people known to the instance. The filters run
 * first, then the sort, then the cut by offset and limit, so the detailed view is built only for
 * the people on the page.
 */
import type { Person } from '../users/records'
import type { World } from '../world'
import type { Params } from '@/core/api/endpoints'
import type { UserOrder } from '@/core/api/endpoints/moderation'
import type { UserDetailed } from '@/core/api/records/user'
import { userDetailed } from '../users/profiles'

const measures = ['createdAt', 'updatedAt', 'follower', 'isTranslator', 'isVerified', 'isSilenced', 'isSuspended'] as const
/**
 * Each measure gives two orders, such as '+follower' and '-follower'.
 */
export const userOrders = measures.flatMap((measure): UserOrder[] => [`+${measure}`, `-${measure}`])

/**
 * A state not listed here, such as the default 'all', finds no test and lets everybody pass.
 */
const states: Record<string, ((person: Person) => boolean) | undefined> = {
  available: person => !person.isSuspended,
  admin: person => person.isAdmin,
  moderator: person => person.isModerator,
  silenced: person => person.isSilenced,
  suspended: person => person.isSuspended,
}

/** Whether somebody of this host belongs to those of the wanted `origin`: `local`, `remote`, or everybody. */
export function isFrom(origin: string | undefined, host: string | null): boolean {
  return origin === 'local' ? host === null : origin !== 'remote' || host !== null
}

/** Everybody whom the instance knows, as the staff filters them. */
export function listUsers(world: World, me: Person, { sort = '+createdAt', state = 'all', origin, username = '', hostname = '', limit = 10, offset = 0, ...wanted }: Params<'admin/show-users'>): UserDetailed[] {
  const { db } = world
  // Only wishes set to true count: isVerified false does not ask for unverified people, it leaves
  // the filter out.
  const attributes = (['isVerified', 'isModerator', 'isTranslator', 'isSilenced', 'isSuspended'] as const).filter(name => wanted[name])
  const measure = sort.slice(1) as typeof measures[number]
  const valueOf = (person: Person): number => {
    switch (measure) {
      case 'createdAt': return Date.parse(person.createdAt)
      case 'updatedAt': return Date.parse(person.lastActiveAt)
      // Counted anew for each comparison the sort makes, so this order gets slower as people and
      // follows grow.
      case 'follower': return db.follows.filter(({ toId }) => toId === person.id).length
      default: return Number(person[measure])
    }
  }
  // A plus sorts the largest first: with '+follower', somebody with 9 followers comes before
  // somebody with 2, and '+createdAt' puts the newest first.
  const direction = sort.startsWith('+') ? -1 : 1
  return db.people
    .filter(person => (states[state]?.(person) ?? true)
      && isFrom(origin, person.host)
      && person.username.toLowerCase().startsWith(username.toLowerCase())
      && (!hostname || (person.host ?? '').startsWith(hostname.toLowerCase()))
      && (!wanted.isStaff || db.moderationNotes.get(person.id)?.isStaff === true)
      && attributes.every(name => person[name]))
    .sort((a, b) => (valueOf(a) - valueOf(b)) * direction)
    .slice(offset, offset + limit)
    .map(person => ({ ...userDetailed(world, person, me), updatedAt: person.lastActiveAt }))
}
