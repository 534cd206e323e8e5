import type { Handlers } from '../handlers'
import type { World } from '../world'
import type { ModerationEndpoints } from '@/core/api/endpoints/moderation'
import { fail } from '../errors'
import { page } from '../paging'

export const moderation: Handlers<ModerationEndpoints> = {
  'admin/abuse-user-reports': ({ state, limit }, { me, db }) => {
    if (!me.isAdmin)
      fail('ACCESS_DENIED')
    return page(db.abuseReports, { limit }, ({ isResolved }) => !state || (state === 'resolved') === isResolved).map(({ id }) => ({ id }))
  },
  'admin/silence-user': ({ userId }, world) => void (somebody(world, userId).isSilenced = true),
  'admin/unsilence-user': ({ userId }, world) => void (somebody(world, userId).isSilenced = false),
  'admin/suspend-user': ({ userId }, world) => {
    const person = somebody(world, userId)
    if (person.isAdmin)
      fail('ACCESS_DENIED')
    person.isSuspended = true
    world.stream.drop(person.id)
  },
  'admin/unsuspend-user': ({ userId }, world) => void (somebody(world, userId).isSuspended = false),
}

function somebody({ db }: World, userId: string) {
  return db.people.get(userId) ?? fail('NO_SUCH_USER')
}
