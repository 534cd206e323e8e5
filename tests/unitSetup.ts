import { afterAll } from 'vitest'
import 'fake-indexeddb/auto'

/** Unit tests have no server: whoever imports the stream gets a socket that never opens. */
class SilentSocket {
  static readonly OPEN = 1
  static readonly CLOSED = 3
  readyState = 0
  send() {}
  close() {}
}
globalThis.WebSocket = SilentSocket as unknown as typeof WebSocket

// Some modules repeat something for as long as the page lives. Here that is one test file, and the window goes with it.
const start = globalThis.setInterval
const running: ReturnType<typeof setInterval>[] = []
globalThis.setInterval = ((...args: Parameters<typeof start>) => {
  const timer = start(...args)
  running.push(timer)
  return timer
}) as typeof start
afterAll(() => running.forEach(clearInterval))
