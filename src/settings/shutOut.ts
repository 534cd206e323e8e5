import type { Endpoints } from '@/core/api/endpoints'
import type { UserLite } from '@/core/api/records/user'

type ShutOut = Endpoints['mute/list' | 'blocking/list']['result'][number]

/** Whom an entry of the account's mutes or blocks is about. */
export function personOf(entry: ShutOut): UserLite {
  return 'mutee' in entry ? entry.mutee : entry.blockee
}
