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
const watchPeriod = 2000
/** A timer that hasn't run for so long has slept with the device. Behind other windows it runs once a minute. */
const sleepTime = 2 * 60 * 1000

/** A WebSocket that comes back by itself. What is sent while it's away waits, and goes out in order. */
export class ReconnectingSocket extends EventEmitter<SocketEvents> {
  private socket!: WebSocket
  private waiting: string[] = []
  private wait = shortestWait
  private openedAt = Infinity
  private retryTimer?: ReturnType<typeof setTimeout>
  private lastWatch = Date.now()
  private readonly watch: ReturnType<typeof setInterval>

  constructor(private readonly address: string, private readonly Socket: typeof WebSocket) {
    super()
    this.watch = setInterval(() => this.mindSleep(), watchPeriod)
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
    clearInterval(this.watch)
    removeEventListener('online', this.retryNow)
    this.lose()
    clearTimeout(this.retryTimer)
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
    socket.onclose = () => this.lose()
  }

  private lose(): void {
    // Of a dead connection the browser may tell much later, when there's another.
    this.socket.onopen = this.socket.onmessage = this.socket.onclose = null
    this.socket.close()
    if (Date.now() - this.openedAt > stableAfter)
      this.wait = shortestWait
    this.openedAt = Infinity
    clearTimeout(this.retryTimer)
    this.retryTimer = setTimeout(() => this.connect(), this.wait)
    // Longer and longer, also while the server takes connections only to drop them; not all clients in step.
    this.wait = Math.min(this.wait * (3 + 2 * Math.random()), longestWait)
    this.emit('close')
  }

  /** While the device sleeps, networks drop connections without a word. */
  private mindSleep(): void {
    const now = Date.now()
    if (now - this.lastWatch > sleepTime)
      this.lose()
    this.lastWatch = now
  }

  private readonly retryNow = (): void => {
    if (this.socket.readyState !== this.Socket.CLOSED)
      return
    clearTimeout(this.retryTimer)
    this.connect()
  }
}
