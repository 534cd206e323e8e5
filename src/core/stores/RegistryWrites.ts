import { apiRequest, isAPIError } from '../api/request'
import { canonicalJson } from '../canonicalJson'
import { isRecord } from '../isRecord'
import { readStored, removeStored, writeStored } from '../storage'
import { appStream } from '../stream/appStream'

/** How long an answered write waits for its echo. */
const echoTimeout = 10_000

interface PendingWrite {
  /** As canonical JSON: the server may give a record's fields back in another order. */
  text: string
}

interface UnsavedValue {
  value: unknown
  /** what the server has, as far as it has told */
  former: unknown
  isUnanswered?: true
}

/**
 * Sends preferences to the account's registry, the writes of one name in their order. What gets no answer waits for
 * the next connection, over a reload too.
 *
 * The server tells every device of a change in the order in which it wrote them, the sender too. Between a write and
 * its echo, other devices' values are older than ours: who ignores them ends with the same value as everybody.
 */
export class RegistryWrites {
  /** The latest values that the server hasn't taken, or not yet. */
  readonly unsaved: Map<string, UnsavedValue>
  private readonly pending = new Map<string, PendingWrite[]>()
  private readonly queues = new Map<string, Promise<unknown>>()

  constructor(
    private readonly scope: string[],
    /** where unanswered values wait */
    private readonly storageKey: `panvex::${string}`,
    /** A refused value gives way to the former one. */
    private readonly takeBack: (name: string, former: unknown) => void,
  ) {
    this.unsaved = new Map(Object.entries(readStored(storageKey) ?? {}).filter((entry): entry is [string, never] => isRecord(entry[1])))
    // Echoes are lost with the connection.
    appStream.on('_reconnected_', () => this.pending.clear())
    appStream.on('_connected_', async () => {
      await null
      for (const [name, { value, former, isUnanswered }] of [...this.unsaved]) {
        if (isUnanswered)
          this.send(name, value, former)
      }
    })
  }

  /** Resolves, when the server has answered, with whether the value stays. People have been told of a refusal. */
  async send(name: string, value: unknown, former: unknown): Promise<boolean> {
    const write = { text: canonicalJson(value) }
    this.pending.set(name, [...this.pending.get(name) ?? [], write])
    const earlier = this.unsaved.get(name)
    const entry: UnsavedValue = { value, former: earlier ? earlier.former : former }
    this.unsaved.set(name, entry)

    const sent = (this.queues.get(name) ?? Promise.resolve())
      .then(() => apiRequest('i/registry/set', { scope: this.scope, key: name, value }, undefined, {
        // What is set just before the page is left arrives too. Browsers let only 64 KB outlive it.
        keepalive: write.text.length < 20_000,
      }))
      .then(() => null, (error: unknown) => ({ error }))
    this.queues.set(name, sent)

    const failure = await sent
    const latest = this.unsaved.get(name)
    if (!failure) {
      setTimeout(() => this.stopWaiting(name, write), echoTimeout)
      if (latest === entry)
        this.forget(name)
      else if (latest)
        latest.former = value
      return true
    }

    this.stopWaiting(name, write)
    if (!isAPIError(failure.error)) {
      entry.isUnanswered = true
      this.keepUnanswered()
      return true
    }
    // Otherwise a later value has taken its place.
    if (latest === entry) {
      this.forget(name)
      this.takeBack(name, entry.former)
      import('../popups/dialogs').then(({ showError }) => showError(failure.error))
    }
    return false
  }

  /** Whether a value that the server reports is the echo of a write of ours. Each has one. */
  takeEcho(name: string, value: unknown): boolean {
    const [next] = this.pending.get(name) ?? []
    const isEcho = next?.text === canonicalJson(value)
    if (isEcho)
      this.stopWaiting(name, next!)
    return isEcho
  }

  /** Whether an echo is still to come. */
  isWaiting(name: string): boolean {
    return !!this.pending.get(name)?.length
  }

  /** Whether a value that the server reports is such an echo, or older than one that is still to come. */
  isPending(name: string, value: unknown): boolean {
    if (!this.isWaiting(name))
      return false
    this.takeEcho(name, value)
    const latest = this.unsaved.get(name)
    if (latest)
      latest.former = value
    return true
  }

  /** Leaves a value unsaved. */
  forget(name: string): void {
    this.unsaved.delete(name)
    this.keepUnanswered()
  }

  private keepUnanswered(): void {
    const unanswered = [...this.unsaved].filter(([, { isUnanswered }]) => isUnanswered)
    if (unanswered.length)
      writeStored(this.storageKey, Object.fromEntries(unanswered))
    else
      removeStored(this.storageKey)
  }

  private stopWaiting(name: string, write: PendingWrite): void {
    const rest = this.pending.get(name)?.filter(other => other !== write) ?? []
    this.pending.set(name, rest)
  }
}
