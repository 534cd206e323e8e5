import type { ChannelEvents, ChannelMessages, ChannelName } from '../api/streamChannels'
import type { Bodies, Stream } from './Stream'
import { EventEmitter } from 'eventemitter3'

/** A page's own ear on a channel: it emits the channel's events until it's disposed of. */
export class Connection<C extends ChannelName> extends EventEmitter<Bodies<ChannelEvents<C>>> {
  /** The name only says who listens, for whoever looks at the stream while it runs. */
  constructor(private readonly subscription: Subscription, readonly name?: string) {
    super()
    subscription.join(this)
  }

  get id(): string {
    return this.subscription.id
  }

  /** Sends a message to the server's side of the channel. */
  send<T extends keyof ChannelMessages<C> & string>(type: T, body: ChannelMessages<C>[T]): void {
    this.subscription.connect()
    this.subscription.stream.send('ch', { id: this.id, type, body })
  }

  dispose(): void {
    this.removeAllListeners()
    this.subscription.leave(this)
  }
}

/** A channel as the server serves it to us, under an id of ours. */
export class Subscription {
  /** Announced on the present socket, or waiting in the queue for the next. */
  isConnected = false
  protected readonly connections = new Set<Connection<any>>()

  constructor(readonly stream: Stream, readonly id: string, readonly channel: ChannelName, readonly params?: object) {}

  connect(): void {
    if (this.isConnected)
      return
    this.isConnected = true
    this.stream.send('connect', { channel: this.channel, id: this.id, params: this.params })
  }

  join(connection: Connection<any>): void {
    this.connect()
    this.connections.add(connection)
  }

  leave(connection: Connection<any>): void {
    if (this.connections.delete(connection) && this.connections.size === 0)
      this.disconnect()
  }

  receive(type: string, body: unknown): void {
    for (const connection of [...this.connections])
      connection.emit(type, body)
  }

  protected disconnect(): void {
    this.stream.send('disconnect', { id: this.id })
    this.stream.subscriptions.delete(this.id)
  }
}

/** How long a shared channel outlives its last user: the next page often asks for it again. */
const graceTime = 3000

/** One subscription for everybody who listens to the same channel. */
export class SharedConnectionPool extends Subscription {
  private disposeTimer?: ReturnType<typeof setTimeout>

  override join(connection: Connection<any>): void {
    clearTimeout(this.disposeTimer)
    super.join(connection)
  }

  protected override disconnect(): void {
    this.disposeTimer = setTimeout(() => super.disconnect(), graceTime)
  }
}
