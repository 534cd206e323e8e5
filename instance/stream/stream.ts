import type { WebSocket } from 'ws'
import type { Database } from '../database'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { ChannelEvents, ChannelName, ChannelParams, NoteUpdate, StreamChannels } from '@/core/api/streamChannels'
import { canSee } from '../notes/noteView'

/** A frame as it came from a client. */
export interface ReceivedFrame {
  type: string
  body: Record<string, unknown>
  username: string | null
  time: number
}

/** What a client says has the names of the contract, but whatever values it likes. */
export type Given<T> = { [K in keyof T & string]?: unknown }

/** A channel that a client has open. */
export interface OpenChannel<C extends ChannelName = ChannelName, Me = Person | null> {
  channel: C
  params: Given<ChannelParams<C>>
  me: Me
  send: <T extends keyof ChannelEvents<C> & string>(type: T, body: ChannelEvents<C>[T]) => void
}

/** What the instance does while a channel is open: with every message that the contract names, and when it's left. */
type Service<C extends ChannelName> = StreamChannels[C] extends { messages: infer M }
  ? { messages: { [T in keyof M]: (body: Given<M[T]>) => void }, leave?: () => void }
  : { leave: () => void } | void

/** Runs whenever a client opens the channel. An ApiError refuses it. */
type Serve<C extends ChannelName, Me> = (opened: OpenChannel<C, Me>, world: World) => Service<C>

export interface StreamChannel<C extends ChannelName> {
  isOpenToVisitors: boolean
  serve: Serve<C, any>
}

export const forMembers = <C extends ChannelName>(serve: Serve<C, Person>): StreamChannel<C> => ({ isOpenToVisitors: false, serve })
export const forEverybody = <C extends ChannelName>(serve: Serve<C, Person | null>): StreamChannel<C> => ({ isOpenToVisitors: true, serve })

export interface Connection {
  socket: WebSocket
  userId: string | null
  /** by the client's ids for them */
  channels: Map<string, OpenChannel & { messages?: Record<string, (body: object) => void>, leave?: () => void }>
  /** how many views watch a note */
  notes: Map<string, number>
}

/** Whoever doesn't read what they are told is cut off. */
const mostUnreadBytes = 10_000_000

/** The live connections: which channels they have open, which notes they watch, and what they are told. */
export class Stream {
  readonly #connections = new Set<Connection>()
  onFrame: (frame: ReceivedFrame, connection: Connection) => void = () => {}

  constructor(readonly db: Database) {}

  accept(socket: WebSocket, userId: string | null) {
    const connection: Connection = { socket, userId, channels: new Map(), notes: new Map() }
    this.#connections.add(connection)
    socket.on('close', () => {
      this.#connections.delete(connection)
      connection.channels.forEach(({ leave }) => leave?.())
    })
    socket.on('error', () => socket.terminate())
    socket.on('message', (data) => {
      const frame = parseFrame(String(data))
      try {
        if (frame)
          this.onFrame({ ...frame, username: this.personOf(connection)?.username ?? null, time: Date.now() }, connection)
      }
      catch (error) {
        console.error(`A frame of the type ${frame?.type} failed:`, error)
      }
    })
  }

  personOf({ userId }: Connection): Person | null {
    return this.db.people.get(userId) ?? null
  }

  /** The open channels of these names, or all of them. */
  * openChannels<C extends ChannelName>(...names: C[]): Generator<OpenChannel<C>> {
    for (const connection of this.#connections) {
      for (const opened of connection.channels.values()) {
        if (!names.length || (names as ChannelName[]).includes(opened.channel))
          yield opened as unknown as OpenChannel<C>
      }
    }
  }

  /** Sends an event to a channel of every window that the account has open. */
  tell<C extends ChannelName, T extends keyof ChannelEvents<C> & string>(userId: string, channel: C, type: T, body: ChannelEvents<C>[T]) {
    for (const { me, send } of this.openChannels(channel)) {
      if (me?.id === userId)
        send(type, body)
    }
  }

  /** Tells everybody who has the note on a screen, and may. */
  updateNote(id: string, update: NoteUpdate extends infer U ? U extends NoteUpdate ? Omit<U, 'id'> : never : never) {
    const note = this.db.notes.get(id)
    for (const connection of this.#connections) {
      if (note && connection.notes.has(id) && canSee(this.db, note, this.personOf(connection)))
        send(connection, 'noteUpdated', { id, ...update })
    }
  }

  isConnected(userId: string): boolean {
    return [...this.#connections].some(connection => connection.userId === userId)
  }

  /** Ends an account's connections as soon as they have heard what they were told. */
  close(userId: string) {
    for (const connection of this.#connections) {
      if (connection.userId === userId)
        connection.socket.close()
    }
  }

  /** Cuts an account's connections, or all of them. */
  drop(userId?: string) {
    for (const connection of this.#connections) {
      if (userId === undefined || connection.userId === userId)
        connection.socket.terminate()
    }
  }
}

export function send({ socket }: Pick<Connection, 'socket'>, type: string, body: unknown) {
  if (socket.bufferedAmount > mostUnreadBytes)
    socket.terminate()
  else if (socket.readyState === socket.OPEN)
    socket.send(JSON.stringify({ type, body }))
}

function parseFrame(text: string): Pick<ReceivedFrame, 'type' | 'body'> | null {
  try {
    const { type, body } = JSON.parse(text)
    return typeof type === 'string' ? { type, body: typeof body === 'object' && body ? body : {} } : null
  }
  catch {
    return null
  }
}
