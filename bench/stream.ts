import type { Measure } from './bench'
import { Stream } from '../src/core/stream/Stream'
import { inTurn } from './bench'

const frames = 10_000
const connections = 50

/** What the live stream adds to reading its frames. */
export const stream: Measure = async () => {
  // The socket listens for the network's return, which this process never loses.
  Object.assign(globalThis, { addEventListener() {}, removeEventListener() {} })
  let socket!: FakeSocket
  class FakeSocket {
    static readonly OPEN = 1
    onmessage!: (event: { data: string }) => void
    // eslint-disable-next-line ts/no-this-alias -- the stream makes it, and keeps it to itself
    constructor() { socket = this }
  }
  const stream = new Stream('http://localhost', null, { WebSocket: FakeSocket as never })
  let heard = 0
  for (let number = 1; number <= connections; number++)
    stream.useChannel('userList', { listId: String(number) }).on('note', () => heard++)

  const note = { id: 'n1', text: 'A short text about an otter', user: { id: 'u1', username: 'amy' }, reactions: { '⭐': 3 } }
  const texts = Array.from({ length: frames }, (_, index) =>
    JSON.stringify({ type: 'channel', body: { id: String(index % connections + 1), type: 'note', body: note } }))
  const time = (work: (text: string) => unknown) => async () => {
    const start = performance.now()
    texts.forEach(work)
    return performance.now() - start
  }

  const times = await inTurn(9, time(data => socket.onmessage!({ data })), time(text => JSON.parse(text)))
  if (heard !== frames * 9)
    throw new Error('Frames were lost')
  return [{ what: `${frames} frames to ${connections} listeners ÷ parsing them`, ...times, unit: 'ms', most: 3 }]
}
