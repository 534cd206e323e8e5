/*
 * Tests the relay's address and the life of its connection without a network, with FakeSocket
 * standing in for the global WebSocket. The service is one shared object, so its connection is
 * dropped and the list of sockets emptied before each test. The tests then play the relay's part
 * by calling open() or onclose on the recorded sockets, and read the shared status.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { relayAddress, relayStreaming } from './RelayStreamingService'

/**
 * Closing only notes the code and fires no onclose, so a test decides when that event arrives. The
 * two constants are needed because the service compares readyState with them.
 */
class FakeSocket extends EventTarget {
  static readonly CONNECTING = 0
  static readonly OPEN = 1
  static opened: FakeSocket[] = []
  readyState = 0
  closedWith?: number
  onopen = () => {}
  onerror = (_event: Event) => {}
  onclose = (_event: { code: number }) => {}

  constructor() {
    super()
    FakeSocket.opened.push(this)
  }

  open() {
    this.readyState = FakeSocket.OPEN
    this.onopen()
  }

  close(code: number) {
    this.closedWith = code
  }
}

const config = { streamKey: 'key' }
const { status } = relayStreaming

beforeEach(() => {
  // Comes before disconnect, which already reads WebSocket.CONNECTING.
  vi.stubGlobal('WebSocket', FakeSocket)
  relayStreaming.disconnect()
  FakeSocket.opened = []
  return () => vi.unstubAllGlobals()
})

it('brings the key of a stream to the relay intact, and nothing that is not set', () => {
  const key = 'a+b/c=&d'
  const address = new URL(relayAddress('wss://relay.example/rtmp', { streamKey: key, videoCodec: 'h264', rtmpUrl: '' }))
  expect([...address.searchParams]).toEqual([['key', key], ['video', 'h264']])
})

it('closes a socket that another one replaces, and hears no more of it', async () => {
  const first = relayStreaming.connect(config)
  FakeSocket.opened[0]!.open()
  expect(await first).toBe(true)
  const second = relayStreaming.connect(config)
  expect([FakeSocket.opened[0]!.closedWith, status.isConnected]).toEqual([1000, false])
  FakeSocket.opened[1]!.open()
  await second
  // If the replaced socket were still heard, this would set an error and isConnected to false.
  FakeSocket.opened[0]!.onclose({ code: 1006 })
  expect(status).toEqual({ isConnected: true, isStreaming: false, error: undefined })
})

it('gives up a relay that says nothing for ten seconds, and takes no stream from it later', async () => {
  vi.useFakeTimers()
  // The expectation is attached before the clock moves, so the rejection finds a handler waiting.
  const late = expect(relayStreaming.connect(config)).rejects.toThrow('WebSocket connection timeout')
  await vi.advanceTimersByTimeAsync(10_000)
  await late
  vi.useRealTimers()
  const [socket] = FakeSocket.opened
  // A socket that is still connecting isn't closed at the timeout; its onopen is exchanged for one
  // that closes it with 1000.
  expect(socket!.closedWith).toBeUndefined()
  socket!.open()
  expect([socket!.closedWith, status.isConnected]).toEqual([1000, false])
})

it('says when the relay is lost', async () => {
  const connected = relayStreaming.connect(config)
  FakeSocket.opened[0]!.open()
  await connected
  FakeSocket.opened[0]!.onclose({ code: 1006 })
  expect(status).toEqual({ isConnected: false, isStreaming: false, error: 'Connection closed unexpectedly (Code: 1006)' })
  // 3 is the closed state. startStreaming returns before it touches the media, so an empty object
  // will do.
  FakeSocket.opened[0]!.readyState = 3
  expect(await relayStreaming.startStreaming({} as MediaStream)).toBe(false)
})
