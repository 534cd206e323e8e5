/*
 * Keeps the live WebSocket connections and passes frames both ways. Incoming messages are parsed
 * in accept and go to #receive, which reports them to onFrame and then changes the connection's
 * channels or note counts. Outgoing events start in tell, updateNote or a channel's own send, and
 * end in the send function at the bottom. OpenChannel objects are built from the stored entries
 * when needed, so they carry the account as it is at that moment. Both hooks do nothing until they
 * are assigned.
 */
import type { WebSocket } from 'ws'
import type { Database, Person } from './database'
import type { ChannelEvents, ChannelName, NoteUpdate } from '@/core/api/channels'
import { canSee } from './noteView'

/** A frame as it came from a client. */
export interface ReceivedFrame {
  type: string
  body: Record<string, unknown>
  username: string | null
  time: number
}

/**
 * A view made by #open for one use; the connection itself stores only channel and params.
 */
export interface OpenChannel {
  channel: string
  params: Record<string, unknown>
  me: Person | null
  send: (type: string, body: unknown) => void
}

interface Connection {
  socket: WebSocket
  userId: string | null
  /**
   * The key is the id that the client chose in its 'connect' frame. It goes back with every event,
   * so one client can tell apart two open channels of the same name.
   */
  channels: Map<string, Pick<OpenChannel, 'channel' | 'params'>>
  /** how many views watch a note */
  notes: Map<string, number>
}

/**
 * Channels that a connection without an account may open; any other name is ignored for it.
 */
const forEverybody = ['localTimeline', 'recommendedTimeline', 'globalTimeline', 'channel', 'nowPlayingStream']
/**
 * Both limits hold for one connection, not for the whole instance.
 */
const mostChannels = 500
const mostNotes = 10_000
/** Whoever doesn't read what they are told is cut off. */
const mostUnreadBytes = 10_000_000

/** The live connections: which channels they have open, which notes they watch, and what they are told. */
export class Stream {
  readonly #connections = new Set<Connection>()
  /** Frames that aren't about the connection itself, and channels that begin with news. */
  onFrame: (frame: ReceivedFrame, me: Person | null) => void = () => {}
  /**
   * Called after the channel is stored, so a handler can send its first events at once through the
   * object it gets.
   */
  onConnect: (opened: OpenChannel) => void = () => {}

  constructor(readonly db: Database) {}

  accept(socket: WebSocket, userId: string | null) {
    const connection: Connection = { socket, userId, channels: new Map(), notes: new Map() }
    this.#connections.add(connection)
    // This is the only place where a connection leaves the set. terminate and the error handler
    // below rely on the close event that follows.
    socket.on('close', () => this.#connections.delete(connection))
    socket.on('error', () => socket.terminate())
    socket.on('message', (data) => {
      // parseFrame gives null for what it can't read, and such a message is dropped without a
      // word. The try below is for errors in handling, which are logged so that one bad frame
      // doesn't end the process.
      const frame = parseFrame(String(data))
      try {
        if (frame)
          this.#receive(connection, frame)
      }
      catch (error) {
        console.error(`A frame of the type ${frame?.type} failed:`, error)
      }
    })
  }

  #receive(connection: Connection, { type, body }: Pick<ReceivedFrame, 'type' | 'body'>) {
    const me = this.db.people.get(connection.userId) ?? null
    // This comes before the test of the id, so frames without an id, or of a type unknown to the
    // switch, are reported as well.
    this.onFrame({ type, body, username: me?.username ?? null, time: Date.now() }, me)
    const { id } = body
    if (typeof id !== 'string')
      return
    const watching = connection.notes.get(id) ?? 0
    switch (type) {
      case 'connect': {
        const { channel, params } = body
        if (typeof channel !== 'string' || connection.channels.size >= mostChannels || (!me && !forEverybody.includes(channel)))
          return
        // typeof null is 'object' too, so a null passes the test and is caught by the ?? that
        // follows. Missing or odd params thus become an empty record.
        const opened = { channel, params: (typeof params === 'object' ? params : null) as Record<string, unknown> ?? {} }
        connection.channels.set(id, opened)
        this.onConnect(this.#open(connection, id, opened))
        return
      }
      case 'disconnect':
        connection.channels.delete(id)
        return
      case 's':
      case 'sr':
        // A note that is already watched can be counted up even at the limit, since that adds no
        // entry to the map.
        if (watching || connection.notes.size < mostNotes)
          connection.notes.set(id, watching + 1)
        return
      case 'un':
        // Two views of a note give a count of 2; the first 'un' leaves 1 and the second removes
        // the entry. Without the count, closing one view would silence the other.
        if (watching > 1)
          connection.notes.set(id, watching - 1)
        else
          connection.notes.delete(id)
    }
  }

  /**
   * The returned send is bound to this connection and id, and keeps using them even after the
   * client has left the channel.
   */
  #open(connection: Connection, id: string, { channel, params }: Pick<OpenChannel, 'channel' | 'params'>): OpenChannel {
    return {
      channel,
      params,
      me: this.db.people.get(connection.userId) ?? null,
      send: (type, body) => send(connection, 'channel', { id, type, body }),
    }
  }

  * openChannels(): Generator<OpenChannel> {
    for (const connection of this.#connections) {
      for (const [id, opened] of connection.channels)
        yield this.#open(connection, id, opened)
    }
  }

  /** Sends an event to a channel of every window that the account has open. */
  tell<C extends ChannelName, T extends keyof ChannelEvents<C> & string>(userId: string, channel: C, type: T, body: ChannelEvents<C>[T]) {
    for (const opened of this.openChannels()) {
      if (opened.channel === channel && opened.me?.id === userId)
        opened.send(type, body)
    }
  }

  /** Tells everybody who has the note on a screen, and may. */
  updateNote(id: string, update: NoteUpdate extends infer U ? U extends NoteUpdate ? Omit<U, 'id'> : never : never) {
    const note = this.db.notes.get(id)
    for (const connection of this.#connections) {
      // Access is judged anew at every update, because a note's audience or the viewer's account
      // may have changed since the note was first watched.
      if (note && connection.notes.has(id) && canSee(this.db, note, this.db.people.get(connection.userId) ?? null))
        send(connection, 'noteUpdated', { id, ...update })
    }
  }

  isConnected(userId: string): boolean {
    return [...this.#connections].some(connection => connection.userId === userId)
  }

  /** Ends an account's connections, or all of them. */
  drop(userId?: string) {
    for (const connection of this.#connections) {
      if (userId === undefined || connection.userId === userId)
        connection.socket.terminate()
    }
  }
}

/**
 * The backlog is tested before the new message is added: exactly 10,000,000 waiting bytes still
 * pass, one more cuts the connection. A socket that isn't open is skipped, and the message isn't
 * kept for later.
 */
function send({ socket }: Connection, type: string, body: unknown) {
  if (socket.bufferedAmount > mostUnreadBytes)
    socket.terminate()
  else if (socket.readyState === socket.OPEN)
    socket.send(JSON.stringify({ type, body }))
}

/**
 * Only a text type is required. A body that is missing, null or not an object becomes an empty
 * record, so callers can read fields from it without a test.
 */
function parseFrame(text: string): Pick<ReceivedFrame, 'type' | 'body'> | null {
  try {
    const { type, body } = JSON.parse(text)
    return typeof type === 'string' ? { type, body: typeof body === 'object' && body ? body : {} } : null
  }
  catch {
    return null
  }
}
