import { apiRequest, isAPIError } from '../api/request'
import { canonicalJson } from '../canonicalJson'
import { isRecord } from '../isRecord'
import { readStored, removeStored, writeStored } from '../storage'
import { appStream } from '../stream/appStream'
import { Unanswered } from '../Unanswered'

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
  /** all that has gone out since */
  sent: Unanswered<unknown>
  isUnanswered?: true
}

/**
 * Sends preferences to the account's registry, the writes of one name in their order. What gets no answer waits until the
 * server tells what it has, over a reload too.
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
    const left = Object.entries(readStored(storageKey) ?? {}).filter((entry): entry is [string, any] => isRecord(entry[1]))
    this.unsaved = new Map(left.map(([name, { sent, ...entry }]) => [name, { ...entry, sent: new Unanswered(sent?.things) }]))
    // Echoes are lost with the connection.
    appStream.on('_reconnected_', () => this.pending.clear())
  }

  /** Resolves when nothing is on its way any more. */
  async answered(): Promise<void> {
    while (this.queues.size)
      await Promise.all(this.queues.values())
  }

  /**
   * Sends once more what got no answer, unless the server has it, or something else that somebody has changed since. Tells
   * whether it does.
   */
  resume(name: string, saved: unknown): boolean {
    const unsaved = this.unsaved.get(name)
    const isSaved = (version: unknown) => canonicalJson(version) === canonicalJson(saved)
    const isMissing = !!unsaved && !isSaved(unsaved.value) && [unsaved.former, ...unsaved.sent.things].some(isSaved)
    if (isMissing)
      void this.send(name, unsaved.value, saved)
    else
      this.forget(name)
    return isMissing
  }

  /** Resolves, when the server has answered, with whether the value stays. People have been told of a refusal. */
  async send(name: string, value: unknown, former: unknown): Promise<boolean> {
    const write = { text: canonicalJson(value) }
    this.pending.set(name, [...this.pending.get(name) ?? [], write])
    const earlier = this.unsaved.get(name)
    const entry: UnsavedValue = { value, former: earlier ? earlier.former : former, sent: earlier?.sent ?? new Unanswered() }
    this.unsaved.set(name, entry)

    const sent = (this.queues.get(name) ?? Promise.resolve())
      .then(() => entry.sent.send(value, () => apiRequest('i/registry/set', { scope: this.scope, key: name, value }, undefined, {
        // What is set just before the page is left arrives too. Browsers let only 64 KB outlive it.
        keepalive: write.text.length < 20_000,
      })))
      .then(() => null, (error: unknown) => ({ error }))
    this.queues.set(name, sent)

    const failure = await sent
    if (this.queues.get(name) === sent)
      this.queues.delete(name)
    const latest = this.unsaved.get(name)
    if (!failure) {
      setTimeout(() => this.stopWaiting(name, write), echoTimeout)
      if (latest === entry)
        this.forget(name)
      // One that was made since from what another device wrote has nothing to do with it.
      else if (latest?.sent === entry.sent)
        latest.former = value
      return true
    }

    this.stopWaiting(name, write)
    if (!isAPIError(failure.error)) {
      entry.isUnanswered = true
      this.keepUnanswered(name)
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
    const latest = this.unsaved.get(name)
    if (!this.takeEcho(name, value) && latest)
      latest.former = value
    return true
  }

  /** Leaves a value unsaved. */
  forget(name: string): void {
    if (this.unsaved.delete(name))
      this.keepUnanswered(name)
  }

  /** Other windows keep theirs at the same place. */
  private keepUnanswered(name: string): void {
    const own = this.unsaved.get(name)
    const kept = { ...readStored(this.storageKey), [name]: own?.isUnanswered && own }
    if (Object.values(kept).some(Boolean))
      writeStored(this.storageKey, kept)
    else
      removeStored(this.storageKey)
  }

  private stopWaiting(name: string, write: PendingWrite): void {
    const rest = this.pending.get(name)?.filter(other => other !== write) ?? []
    this.pending.set(name, rest)
  }
}
