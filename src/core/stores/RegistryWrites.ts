import { apiRequest, isAPIError } from '../api/request'
import { appStream } from '../stream/appStream'

/** How long an answered write waits for its echo. */
const echoTimeout = 10_000

interface PendingWrite {
  /** As canonical JSON: the server may give a record's fields back in another order. */
  text: string
}

/**
 * Sends preferences to the account's registry, the writes of one name in their order.
 *
 * The server tells every device of a change in the order in which it wrote them, the sender too. Between a write and
 * its echo, other devices' values are older than ours: who ignores them ends with the same value as everybody.
 */
export class RegistryWrites {
  /** By the name of each value that the server hasn't taken, or not yet: what it has instead. */
  readonly unsaved = new Map<string, unknown>()
  /** The latest value, where nobody has answered it. */
  private readonly unanswered = new Map<string, unknown>()
  private readonly scope: string[]
  private readonly onRefused: (name: string, former: unknown, error: unknown) => void
  private readonly pending = new Map<string, PendingWrite[]>()
  private readonly queues = new Map<string, Promise<void>>()

  constructor(scope: string[], onRefused: (name: string, former: unknown, error: unknown) => void) {
    this.scope = scope
    this.onRefused = onRefused
    // Echoes are lost with the connection.
    appStream.on('_reconnected_', () => this.pending.clear())
    appStream.on('_connected_', async () => {
      await null
      this.unanswered.forEach((value, name) => this.send(name, value))
    })
  }

  /** Settles, without an error, when the server has answered. `former` is what the value was before. */
  send(name: string, value: unknown, former?: unknown): Promise<void> {
    const write = { text: canonicalJson(value) }
    this.pending.set(name, [...this.pending.get(name) ?? [], write])
    if (!this.unsaved.has(name))
      this.unsaved.set(name, former)
    this.unanswered.delete(name)
    const sent = (this.queues.get(name) ?? Promise.resolve())
      .then(() => apiRequest('i/registry/set', { scope: this.scope, key: name, value }, undefined, {
        // What is set just before the page is left arrives too. Browsers let only 64 KB outlive it.
        keepalive: write.text.length < 20_000,
      }))
      .then(() => {
        if (this.queues.get(name) === sent)
          this.unsaved.delete(name)
        else
          this.unsaved.set(name, value)
        setTimeout(() => this.forget(name, write), echoTimeout)
      }, (error) => {
        this.forget(name, write)
        // A later value has taken its place.
        if (this.queues.get(name) !== sent)
          return
        if (!isAPIError(error)) {
          this.unanswered.set(name, value)
          return
        }
        const serversValue = this.unsaved.get(name)
        this.unsaved.delete(name)
        this.onRefused(name, serversValue, error)
      })
    this.queues.set(name, sent)
    return sent
  }

  /** Whether a value that the server reports is the echo of a write of ours or older than one. */
  isPending(name: string, value: unknown): boolean {
    const writes = this.pending.get(name)
    if (!writes?.length)
      return false
    if (writes[0].text === canonicalJson(value))
      writes.shift()
    else if (this.unsaved.has(name))
      this.unsaved.set(name, value)
    return true
  }

  private forget(name: string, write: PendingWrite): void {
    const rest = this.pending.get(name)?.filter(other => other !== write) ?? []
    this.pending.set(name, rest)
  }
}

function canonicalJson(value: unknown): string {
  return JSON.stringify(value, (_key, item) =>
    item && typeof item === 'object' && !Array.isArray(item)
      ? Object.fromEntries(Object.entries(item).sort(([a], [b]) => a < b ? -1 : 1))
      : item) ?? 'null'
}
