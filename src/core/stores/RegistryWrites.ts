import { apiRequest, isAPIError } from '../api/request'
import { canonicalJson } from '../canonicalJson'
import { Unanswered } from '../drafts/Unanswered'
import { isRecord } from '../isRecord'
import { readStored, removeStored, writeStored } from '../storage'
import { appStream } from '../stream/appStream'

/** How long an answered write waits for its echo. */
const echoTimeout = 10_000

interface UnsavedValue {
  /** the latest one */
  value: unknown
  /** what the server had before */
  former: unknown
  /** all that has gone out since */
  sent: Unanswered<unknown>
}

/**
 * Sends preferences to the account's registry, the writes of one name in their order. What gets no answer waits until the
 * server tells what it has, over a reload too.
 *
 * The server tells every device of a change in the order in which it wrote them, the sender too. Between a write and
 * its echo, other devices' values are older than ours: who ignores them ends with the same value as everybody.
 */
export class RegistryWrites {
  /** What the server hasn't taken, or not yet. */
  readonly unsaved: Map<string, UnsavedValue>
  /** Those whose echo is still to come. */
  private readonly pending = new Map<string, { text: string }[]>()
  /** The latest request for each name. */
  private readonly requests = new Map<string, Promise<unknown>>()

  constructor(
    private readonly scope: string[],
    /** where unanswered values wait */
    private readonly storageKey: `panvex::${string}`,
    /** A refused value gives way to what the server had before. */
    private readonly takeBack?: (name: string, former: unknown) => void,
  ) {
    const left = Object.entries(readStored(storageKey) ?? {}).filter((entry): entry is [string, any] => isRecord(entry[1]))
    this.unsaved = new Map(left.map(([name, { sent, ...entry }]) => [name, { ...entry, sent: new Unanswered(sent?.things) }]))
    // Echoes are lost with the connection.
    appStream.on('_reconnected_', () => this.pending.clear())
  }

  /** Resolves when nothing of what has been sent by now is on its way any more. */
  answered(): Promise<unknown> {
    return Promise.all(this.requests.values())
  }

  /**
   * Sends once more what got no answer, unless the server has it, or something else that somebody has changed since. Tells
   * whether it does.
   */
  resume(name: string, saved: unknown): boolean {
    const unsaved = this.unsaved.get(name)
    const isSaved = (version: unknown) => canonicalJson(version) === canonicalJson(saved)
    const isMissing = !!unsaved && !isSaved(unsaved.value) && [unsaved.former, ...unsaved.sent.things].some(isSaved)
    if (isMissing) {
      unsaved.former = saved
      void this.send(name, unsaved.value, saved)
    }
    else {
      this.forget(name)
    }
    return isMissing
  }

  /** Resolves with whether the server has taken it, or with nothing when no answer tells. People have been told of a refusal. */
  async send(name: string, value: unknown, former: unknown): Promise<boolean | undefined> {
    // The server may give a record's fields back in another order.
    const write = { text: canonicalJson(value) }
    this.pending.set(name, [...this.pending.get(name) ?? [], write])
    const unsaved = this.unsaved.get(name) ?? { value, former, sent: new Unanswered() }
    unsaved.value = value
    this.unsaved.set(name, unsaved)

    const request = (this.requests.get(name) ?? Promise.resolve())
      .then(() => unsaved.sent.send(value, () => apiRequest('i/registry/set', { scope: this.scope, key: name, value }, undefined, {
        // What is set just before the page is left arrives too. Browsers let only 64 KB outlive it.
        keepalive: write.text.length < 20_000,
      })))
      .then(() => null, (error: unknown) => ({ error }))
    this.requests.set(name, request)

    const failure = await request
    const isLatest = this.requests.get(name) === request
    if (!failure) {
      setTimeout(() => this.stopWaiting(name, write), echoTimeout)
      unsaved.former = value
      if (isLatest)
        this.forget(name)
      return true
    }

    this.stopWaiting(name, write)
    const isRefused = isAPIError(failure.error)
    // Otherwise a later value has taken its place.
    if (isLatest && isRefused) {
      this.forget(name)
      this.takeBack?.(name, unsaved.former)
      import('../popups/dialogs').then(({ showError }) => showError(failure.error))
    }
    else if (isLatest) {
      this.keepUnsaved(name)
    }
    return isRefused ? false : undefined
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

  /** Leaves a value unsaved. */
  forget(name: string): void {
    if (this.unsaved.delete(name))
      this.keepUnsaved(name)
  }

  /** Other windows keep theirs at the same place. */
  private keepUnsaved(name: string): void {
    const kept = { ...readStored(this.storageKey), [name]: this.unsaved.get(name) }
    if (Object.values(kept).some(Boolean))
      writeStored(this.storageKey, kept)
    else
      removeStored(this.storageKey)
  }

  private stopWaiting(name: string, write: object): void {
    const rest = this.pending.get(name)?.filter(other => other !== write) ?? []
    this.pending.set(name, rest)
  }
}
