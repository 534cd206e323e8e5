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
