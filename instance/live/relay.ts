import type { Buffer } from 'node:buffer'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import type { Steering } from '../steering'
import type { World } from '../world'
import { WebSocketServer } from 'ws'
import { Broadcast } from './Broadcast'

/** What a broadcast has sent so far. */
export interface Recording {
  streamId: string
  bytes: number
}

/** A key frame of a good camera is large. */
const mostBytesOfChunk = 20_000_000

/** Players are some seconds behind the camera. */
const afterglow = 30_000

/** Takes the recordings of people who are live: they are on the air for as long as their socket is open. */
export class Relay {
  readonly recordings: Recording[] = []
  readonly #sockets = new WebSocketServer({ noServer: true, maxPayload: mostBytesOfChunk })

  constructor(readonly world: World, readonly steering: Steering) {
    // Whoever was live when the instance stopped isn't any more.
    for (const stream of world.db.liveStreams)
      stream.isActive = false
    for (const person of world.db.people)
      person.isLive = false
  }

  async accept(request: IncomingMessage, socket: Duplex, head: Buffer, key: string | null) {
    const { db, stream, broadcasts } = this.world
    await this.steering.released('rtmp')
    const live = db.liveStreams.find(stream => stream.key === key)
    const person = db.people.get(live?.userId)
    try {
      this.steering.throwFailure('rtmp')
    }
    catch {
      return socket.end('HTTP/1.1 503 Service Unavailable\r\n\r\n')
    }
    if (!live || !person)
      return socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')

    this.#sockets.handleUpgrade(request, socket, head, (client) => {
      const recording: Recording = { streamId: live.id, bytes: 0 }
      this.recordings.push(recording)
      const broadcast = new Broadcast(live.playbackId)
      broadcasts.set(live.playbackId, broadcast)
      const setLive = (isActive: boolean) => {
        live.isActive = isActive
        // They may have begun anew before this one was over.
        const isLive = db.liveStreams.find(({ userId, isActive }) => userId === person.id && isActive) !== undefined
        person.isLive = isLive
        stream.tell(person.id, 'main', 'meUpdated', { isLive })
      }
      setLive(true)
      client.send('connected')
      client.on('message', (data, isBinary) => {
        if (!isBinary)
          return
        recording.bytes += (data as Buffer).length
        broadcast.write(data as Buffer)
      })
      client.on('close', () => {
        setLive(false)
        broadcast.end()
        setTimeout(() => broadcasts.get(live.playbackId) === broadcast && broadcasts.delete(live.playbackId), afterglow).unref()
      })
      client.on('error', () => client.terminate())
    })
  }

  drop() {
    this.#sockets.clients.forEach(client => client.terminate())
  }
}
