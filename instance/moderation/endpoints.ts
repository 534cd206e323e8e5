import type { Answers } from '../endpoint'
import type { World } from '../world'
import type { ModerationEndpoints } from '@/core/api/endpoints/moderation'
import { fileFor } from '../drive/fileView'
import { administrator, moderator } from '../endpoint'
import { fail } from '../errors'
import { page } from '../paging'
import { oneOf, optional, paged, text, whole, yesOrNo } from '../parameters'
import { Table } from '../table'
import { addressOf } from '../world'
import { listUsers, userOrders } from './listUsers'

export function tables() {
  return {
    abuseReports: new Table<{ id: string, userId: string, targetId: string, comment: string, isResolved: boolean }>(),
  }
}

export const endpoints: Answers<ModerationEndpoints> = {
  'admin/abuse-user-reports': administrator({ state: optional(text), limit: optional(whole) }, ({ state, limit }, { me, db }) => {
    if (!me.isAdmin)
      fail('ACCESS_DENIED')
    return page(db.abuseReports, { limit }, ({ isResolved }) => !state || (state === 'resolved') === isResolved).map(({ id }) => ({ id }))
  }),
  'admin/drive/show-file': moderator([{ fileId: text }, { url: text }], (wanted, world) => {
    const file = 'fileId' in wanted
      ? world.db.files.get(wanted.fileId)
      : world.db.files.find(({ url }) => addressOf(world, url) === wanted.url)
    return fileFor(world, file ?? fail('NO_SUCH_FILE'))
  }),
  // Whoever has an account can invite: their id is the code.
  'admin/invite': moderator({}, (_params, { me }) => ({ code: me.id })),
  'admin/show-users': moderator({
    ...paged,
    sort: optional(oneOf(userOrders)),
    state: optional(text),
    origin: optional(text),
    username: optional(text),
    hostname: optional(text),
    isStaff: optional(yesOrNo),
    isVerified: optional(yesOrNo),
    isModerator: optional(yesOrNo),
    isTranslator: optional(yesOrNo),
    isSilenced: optional(yesOrNo),
    isSuspended: optional(yesOrNo),
  }, (wanted, { me, ...world }) => listUsers(world, me, wanted)),
  'admin/silence-user': moderator({ userId: text }, ({ userId }, world) => void (somebody(world, userId).isSilenced = true)),
  'admin/unsilence-user': moderator({ userId: text }, ({ userId }, world) => void (somebody(world, userId).isSilenced = false)),
  'admin/suspend-user': moderator({ userId: text }, ({ userId }, world) => {
    const person = somebody(world, userId)
    if (person.isAdmin)
      fail('ACCESS_DENIED')
    person.isSuspended = true
    world.stream.drop(person.id)
  }),
  'admin/unsuspend-user': moderator({ userId: text }, ({ userId }, world) => void (somebody(world, userId).isSuspended = false)),
}

function somebody({ db }: World, userId: string) {
  return db.people.get(userId) ?? fail('NO_SUCH_USER')
}
