import type { ChannelName, ChannelParams, StreamEvents } from '../api/streamChannels'
import { EventEmitter } from 'eventemitter3'
import { parseAnswer } from '../api/parseAnswer'
import { urlQuery } from '../text/query'
import { Connection, SharedConnectionPool, Subscription } from './Connection'
import { ReconnectingSocket } from './ReconnectingSocket'

/** Events by name, each with its one argument. */
export type Bodies<Events> = { [E in keyof Events]: [body: Events[E]] }

type ChannelArguments<C extends ChannelName> = ChannelParams<C> extends undefined ? [params?: undefined, name?: string] : [params: ChannelParams<C>, name?: string]

/**
 * One socket that carries many channels. It emits `_connected_` at every opening, `_disconnected_` when an open
 * socket is lost, `_reconnected_` when its channels are open again, and the frames that belong to no channel.
 */
export class Stream extends EventEmitter<Bodies<StreamEvents> & Record<'_connected_' | '_disconnected_' | '_reconnected_', []>> {
  state: 'initializing' | 'connected' | 'reconnecting' = 'initializing'
  /** The socket, for those who read raw frames. */
  readonly stream: ReconnectingSocket
  /** By id, as every frame names them. */
  readonly subscriptions = new Map<string, Subscription>()
  private idCounter = 0

  constructor(origin: string, user: { token: string } | null, options: { WebSocket?: typeof WebSocket } = {}) {
    super()
    const query = urlQuery({ i: user?.token, _t: Date.now() })
    this.stream = new ReconnectingSocket(`${origin.replace(/^http/, 'ws')}/streaming?${query}`, options.WebSocket ?? WebSocket)
    this.stream.on('open', () => this.onOpen())
    this.stream.on('close', () => this.onClose())
    this.stream.on('message', text => this.onMessage(text))
  }

  /**
   * Listens to a channel; `dispose` the connection when the page goes. Without parameters everybody shares one
   * subscription; with a record of them, even an empty one, it's the caller's own.
   */
  readonly useChannel = <C extends ChannelName>(channel: C, ...[params, name]: ChannelArguments<C>): Connection<C> =>
    new Connection<C>(params ? this.subscribe(Subscription, channel, params) : this.findPool(channel), name)

  /** Sends a frame; without a body, the first argument is the whole frame. */
  readonly send = (type: string | object, body?: unknown): void =>
    this.stream.send(JSON.stringify(body === undefined ? type : { type, body }))

  readonly close = (): void => this.stream.close()

  private findPool(channel: ChannelName): Subscription {
    for (const subscription of this.subscriptions.values()) {
      if (subscription instanceof SharedConnectionPool && subscription.channel === channel)
        return subscription
    }
    return this.subscribe(SharedConnectionPool, channel)
  }

  private subscribe(Kind: typeof Subscription, channel: ChannelName, params?: object): Subscription {
    const subscription = new Kind(this, String(++this.idCounter), channel, params)
    this.subscriptions.set(subscription.id, subscription)
    return subscription
  }

  private onOpen(): void {
    const isReconnected = this.state === 'reconnecting'
    this.state = 'connected'
    this.emit('_connected_')
    if (!isReconnected)
      return
    this.subscriptions.forEach(subscription => subscription.connect())
    this.emit('_reconnected_')
  }

  private onClose(): void {
    if (this.state !== 'connected')
      return
    this.state = 'reconnecting'
    this.subscriptions.forEach(subscription => subscription.isConnected = false)
    this.emit('_disconnected_')
  }

  private onMessage(text: string): void {
    const { type, body } = parseAnswer(text)
    if (type === 'channel')
      this.subscriptions.get(body.id)?.receive(body.type, body.body)
    else
      this.emit(type, body)
  }
}
