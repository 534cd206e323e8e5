import type { World } from '../world'
import { notify } from '../notifications/notifications'

/** Tells the author and everybody who voted when a poll has come to its end. */
export function endPolls(world: World) {
  const { db } = world
  const now = new Date().toISOString()
  for (const { id, userId, poll } of db.notes) {
    if (!poll?.expiresAt || poll.hasEnded || poll.expiresAt > now)
      continue
    poll.hasEnded = true
    for (const concerned of new Set([userId, ...poll.choices.flatMap(({ voterIds }) => voterIds)]))
      notify(world, db.people.get(concerned)!, { type: 'pollEnded', noteId: id })
  }
}
