import type { Buffer } from 'node:buffer'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import type { Steering } from '../steering'
import type { World } from '../world'
import { WebSocketServer } from 'ws'

/** What a broadcast has sent so far. */
export interface Recording {
  streamId: string
  bytes: number
}

/** A key frame of a good camera is large. */
const mostBytesOfChunk = 20_000_000

/** Takes the recordings of people who are live: they are on the air for as long as their socket is open. */
export class Relay {
  readonly recordings: Recording[] = []
  readonly #sockets = new WebSocketServer({ noServer: true, maxPayload: mostBytesOfChunk })

  constructor(readonly world: World, readonly steering: Steering) {}

  async accept(request: IncomingMessage, socket: Duplex, head: Buffer, key: string | null) {
    const { db, stream } = this.world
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
      const setLive = (isLive: boolean) => {
        live.isActive = isLive
        person.isLive = isLive
        stream.tell(person.id, 'main', 'meUpdated', { isLive })
      }
      setLive(true)
      client.send('connected')
      client.on('message', (data, isBinary) => {
        if (isBinary)
          recording.bytes += (data as Buffer).length
      })
      client.on('close', () => setLive(false))
      client.on('error', () => client.terminate())
    })
  }

  drop() {
    this.#sockets.clients.forEach(client => client.terminate())
  }
}
