/*
 * Carries out what a client's frame asks for: opening or leaving a channel, passing a message to
 * an open one, counting the views of a note, or marking things as read. All state changes go to
 * the connection's two maps or, for reading marks, to the world. openChannel stores the channel
 * before its service starts and takes it out again if that fails.
 */
import type { World } from '../world'
import type { Connection, OpenChannel, ReceivedFrame, StreamChannel } from './stream'
import type { ChannelName } from '@/core/api/streamChannels'
import { ApiError } from '../errors'
import { markNotesRead } from '../notes/notes'
import { markNotificationsRead } from '../notifications/notifications'
import { send } from './stream'
import { streamChannels } from './streamChannels'

const mostChannels = 500
const mostNotes = 10_000

/** What a client says on the stream. */
export function receiveFrame(world: World, { type, body }: ReceivedFrame, connection: Connection) {
  const { id } = body
  if (typeof id !== 'string')
    return
  const { channels, notes } = connection
  const me = world.stream.personOf(connection)
  const watching = notes.get(id) ?? 0
  switch (type) {
    case 'connect':
      return openChannel(world, connection, id, body)
    case 'disconnect':
      return leaveChannel(connection, id)
    case 'ch': {
      const messages = channels.get(id)?.messages
      // Object.hasOwn keeps a client from reaching inherited names such as 'toString', which would
      // otherwise be found and called.
      if (messages && typeof body.type === 'string' && Object.hasOwn(messages, body.type))
        messages[body.type]!(recordOf(body.body))
      return
    }
    case 's':
    case 'sr':
      // The limit stops only notes that are new to the map; counting up a watched one adds no
      // entry.
      if (watching || notes.size < mostNotes)
        notes.set(id, watching + 1)
      // A note that stands in the page counts as seen.
      if (type === 'sr' && me)
        markNotesRead(world, ({ userId, noteId }) => userId === me.id && noteId === id)
      return
    case 'un':
      if (watching > 1)
        notes.set(id, watching - 1)
      else
        notes.delete(id)
      return
    case 'readNotification':
      if (me)
        markNotificationsRead(world, me, notificationId => notificationId === id)
  }
}

function openChannel(world: World, connection: Connection, id: string, { channel: name, params }: Record<string, unknown>) {
  const { channels } = connection
  const me = world.stream.personOf(connection)
  // The name comes from the client, so it must be an own key of streamChannels before the cast
  // below holds.
  if (typeof name !== 'string' || !Object.hasOwn(streamChannels, name) || channels.size >= mostChannels)
    return
  const channel = name as ChannelName
  const { isOpenToVisitors, serve } = streamChannels[channel] as StreamChannel<any>
  if (!me && !isOpenToVisitors)
    return
  // A client may use an id again. The earlier channel's leave has to run first, or its service
  // would go on with nobody able to end it.
  leaveChannel(connection, id)
  const opened: OpenChannel = { channel, params: recordOf(params), me, send: (type, body) => send(connection, 'channel', { id, type, body }) }
  channels.set(id, opened)
  try {
    // serve's messages and leave are put on the very object that is in the map, where 'ch' frames
    // and leaveChannel look for them. A service that returns nothing adds nothing.
    Object.assign(opened, serve(opened, world))
  }
  catch (error) {
    channels.delete(id)
    // An ApiError is a refusal and ends quietly, with no word to the client; other errors go on to
    // the caller.
    if (!(error instanceof ApiError))
      throw error
  }
}

function leaveChannel({ channels }: Connection, id: string) {
  const left = channels.get(id)
  // The entry goes before leave is called, so a second leaving of the same id finds nothing and
  // leave doesn't run twice.
  channels.delete(id)
  left?.leave?.()
}

/** Clients may send anything where a record is due. */
function recordOf(value: unknown): object {
  return typeof value === 'object' && value !== null ? value : {}
}
