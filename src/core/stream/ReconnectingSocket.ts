import { EventEmitter } from 'eventemitter3'

interface SocketEvents {
  open: []
  close: []
  /** the text of a frame */
  message: [text: string]
}

const shortestWait = 1
const longestWait = 10_000
/** How long a connection has to last before its loss counts as a new one. */
const stableAfter = 5000

/** A WebSocket that comes back by itself. What is sent while it's away waits, and goes out in order. */
export class ReconnectingSocket extends EventEmitter<SocketEvents> {
  private socket!: WebSocket
  private waiting: string[] = []
  private wait = shortestWait
  private openedAt = Infinity
  private retryTimer?: ReturnType<typeof setTimeout>
  private closedForGood = false

  constructor(private readonly address: string, private readonly Socket: typeof WebSocket) {
    super()
    this.connect()
    addEventListener('online', this.retryNow)
  }

  send(text: string): void {
    if (this.socket.readyState === this.Socket.OPEN)
      this.socket.send(text)
    else
      this.waiting.push(text)
  }

  close(): void {
    this.closedForGood = true
    removeEventListener('online', this.retryNow)
    clearTimeout(this.retryTimer)
    this.socket.close()
  }

  private connect(): void {
    const socket = new this.Socket(this.address)
    this.socket = socket
    socket.onopen = () => {
      this.openedAt = Date.now()
      this.waiting.splice(0).forEach(text => socket.send(text))
      this.emit('open')
    }
    socket.onmessage = event => this.emit('message', event.data)
    socket.onclose = () => {
      if (Date.now() - this.openedAt > stableAfter)
        this.wait = shortestWait
      this.openedAt = Infinity
      if (!this.closedForGood)
        this.retryTimer = setTimeout(() => this.connect(), this.wait)
      // Longer and longer, also while the server takes connections only to drop them; not all clients in step.
      this.wait = Math.min(this.wait * (3 + 2 * Math.random()), longestWait)
      this.emit('close')
    }
  }

  private readonly retryNow = (): void => {
    if (this.socket.readyState !== this.Socket.CLOSED)
      return
    clearTimeout(this.retryTimer)
    this.connect()
  }
}
