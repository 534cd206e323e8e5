/*
 * Drives a `Stream` over a fake socket and fake timers, and compares the frames that reach the
 * socket. Each test opens, closes or feeds the current socket by hand, then moves the clock to let
 * retries, the grace time and the watch for sleep run.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Stream } from './Stream'

class FakeSocket {
  /**
   * `ReconnectingSocket` reads these constants from the class it is given, not from the global
   * one.
   */
  static readonly OPEN = 1
  static readonly CLOSED = 3
  static current: FakeSocket
  readyState = 0
  sent: unknown[] = []
  onopen?: () => void
  onclose?: (() => void) | null
  onmessage?: (event: { data: string }) => void

  constructor(readonly address: string) {
    FakeSocket.current = this
  }

  send(text: string) {
    this.sent.push(JSON.parse(text))
  }

  open() {
    this.readyState = 1
    this.onopen!()
  }

  /**
   * Tells of the close at once. There's no endless loop, because `lose` takes the handlers off
   * before it closes the socket itself.
   */
  close() {
    this.readyState = 3
    this.onclose?.()
  }

  receive(id: string, type: string, body?: unknown) {
    this.onmessage!({ data: JSON.stringify({ type: 'channel', body: { id, type, body } }) })
  }
}

let stream: Stream
/**
 * Empties the list, so each check sees only the frames since the last one.
 */
const sent = () => FakeSocket.current.sent.splice(0)
function connect(channel: string, id: string, params?: object) {
  return { type: 'connect', body: params ? { channel, id, params } : { channel, id } }
}

function reconnect(meanwhile = () => {}) {
  FakeSocket.current.close()
  meanwhile()
  // Enough for an early retry: the first wait is 1 ms, the second at most 5.
  vi.advanceTimersByTime(100)
  FakeSocket.current.open()
}

beforeEach(() => {
  vi.useFakeTimers()
  stream = new Stream('https://a.example', { token: 'a b' }, { WebSocket: FakeSocket as never })
})
afterEach(() => {
  // Before the real timers return, as the stream's interval belongs to the fake ones.
  stream.close()
  vi.useRealTimers()
})

it('shares one subscription among the users of a channel', () => {
  expect(FakeSocket.current.address).toMatch(/^wss:\/\/a\.example\/streaming\?i=a%20b&_t=\d+$/)
  const first = stream.useChannel('main')
  const heard = vi.fn()
  first.on('follow', heard)
  stream.useChannel('main', undefined, 'UI').on('follow', heard)
  stream.useChannel('drive')
  FakeSocket.current.open()
  expect(sent()).toEqual([connect('main', '1'), connect('drive', '2')])
  FakeSocket.current.receive('1', 'follow', 'bob')
  expect(heard.mock.calls).toEqual([['bob'], ['bob']])
})

it('drops a shared channel three seconds after its last user', () => {
  FakeSocket.current.open()
  const first = stream.useChannel('drive')
  sent()
  first.dispose()
  // The second call finds nothing to remove. If it started another timer, `join` could clear only
  // the later one, and the channel would be dropped despite its new user.
  first.dispose()
  vi.advanceTimersByTime(2999)
  const second = stream.useChannel('drive')
  vi.advanceTimersByTime(5000)
  expect(sent()).toEqual([])
  second.dispose()
  vi.advanceTimersByTime(3001)
  stream.useChannel('drive')
  expect(sent()).toEqual([{ type: 'disconnect', body: { id: '1' } }, connect('drive', '2')])
})

it('announces every channel once on a new socket, also one that was opened in between', () => {
  const disconnected = vi.fn()
  stream.on('_disconnected_', disconnected)
  FakeSocket.current.close()
  // The socket had never been open, so nothing was lost.
  expect(disconnected).not.toHaveBeenCalled()
  vi.advanceTimersByTime(100)
  stream.useChannel('main')
  const conversation = stream.useChannel('messaging', { group: 'x' })
  FakeSocket.current.open()
  expect(sent()).toEqual([connect('main', '1'), connect('messaging', '2', { group: 'x' })])
  reconnect(() => {
    stream.useChannel('antenna', { antennaId: 'y' })
    conversation.send('typing', { group: 'x' })
  })
  expect(disconnected).toHaveBeenCalledOnce()
  // The queue goes out first: the new antenna, then the conversation, which `send` announces
  // before its message. `main` follows from `onOpen`, which skips the two already announced.
  expect(sent()).toEqual([
    connect('antenna', '3', { antennaId: 'y' }),
    connect('messaging', '2', { group: 'x' }),
    { type: 'ch', body: { id: '2', type: 'typing', body: { group: 'x' } } },
    connect('main', '1'),
  ])
})

it('takes a connection for lost that the device has slept through, and no other', () => {
  FakeSocket.current.open()
  stream.useChannel('main')
  const heard = vi.fn()
  for (const event of ['_disconnected_', '_reconnected_'] as const)
    stream.on(event, () => heard(event))
  const first = FakeSocket.current
  vi.advanceTimersByTime(60 * 60 * 1000)
  // Behind other windows timers run once a minute.
  vi.setSystemTime(Date.now() + 60_000)
  // The watch sees a gap of about a minute, below the two that count as sleep.
  vi.advanceTimersByTime(5000)
  expect(FakeSocket.current).toBe(first)

  vi.setSystemTime(Date.now() + 30 * 60 * 1000)
  vi.advanceTimersByTime(5000)
  expect(FakeSocket.current).not.toBe(first)
  FakeSocket.current.open()
  expect(sent()).toEqual([connect('main', '1')])
  expect(heard.mock.calls).toEqual([['_disconnected_'], ['_reconnected_']])
})

it('leaves a server in peace that drops every connection', () => {
  let connections = 0
  for (let milliseconds = 0; milliseconds < 10_000; milliseconds++) {
    if (FakeSocket.current.readyState === 0) {
      connections++
      FakeSocket.current.open()
      FakeSocket.current.close()
    }
    vi.advanceTimersByTime(1)
  }
  // Waits grow at least threefold: 1, 3, 9 and so on up to 6561 ms add up to 9841, which makes
  // about ten connections.
  expect(connections).toBeLessThan(12)
})
