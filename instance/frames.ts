import type { Person } from './database'
import type { ReceivedFrame } from './stream'
import type { World } from './world'
import { markNotesRead } from './notes'
import { markNotificationsRead } from './notifications'

/** What a client says on the stream beside opening and closing channels. */
export function receiveFrame(world: World, { type, body }: ReceivedFrame, me: Person | null) {
  if (!me)
    return
  if (type === 'readNotification')
    markNotificationsRead(world, me, id => id === body.id)
  // A note that stands in the page counts as seen.
  if (type === 'sr')
    markNotesRead(world, ({ userId, noteId }) => userId === me.id && noteId === body.id)
}
