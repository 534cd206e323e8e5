import type { ReceivedFrame } from './stream/stream'
import { ApiError } from './errors'

export interface ReceivedRequest {
  endpoint: string
  body: Record<string, unknown>
  /** milliseconds since 1970 */
  time: number
}

/** What an instance has heard, and how tests make it slow or unwilling. */
export class Steering {
  readonly requests: ReceivedRequest[] = []
  readonly frames: ReceivedFrame[] = []
  readonly crashes: unknown[] = []
  readonly #failures = new Map<string, ApiError[]>()
  readonly #holds = new Map<string, Promise<void>>()
  readonly #lost: string[] = []

  constructor(readonly mostRemembered: number) {}

  hear<T>(list: T[], item: T) {
    if (list.push(item) > this.mostRemembered)
      list.shift()
  }

  /** A refusal is an answer; this is a mistake in the instance itself. */
  crashed(what: string | undefined, error: unknown) {
    console.error(`${what} failed:`, error)
    this.hear(this.crashes, error)
  }

  /** The next call of the endpoint fails so. */
  fail(endpoint: string, error: { message?: string, code?: string, id?: string, status?: number } = {}) {
    const { status = 400, message = 'This failed on purpose.', code = 'FAILED', id = 'failed' } = error
    this.#failures.set(endpoint, [...this.#failures.get(endpoint) ?? [], new ApiError(status, { message, code, id })])
  }

  throwFailure(endpoint: string) {
    const failure = this.#failures.get(endpoint)?.shift()
    if (failure)
      throw failure
  }

  /** The next call of the endpoint is carried out, and its answer gets lost. */
  lose(endpoint: string) {
    this.#lost.push(endpoint)
  }

  /** Tells it once for each. */
  isLost(endpoint: string): boolean {
    const index = this.#lost.indexOf(endpoint)
    return index >= 0 && this.#lost.splice(index, 1).length > 0
  }

  /** Answers of the endpoint wait until the returned function is called. */
  hold(endpoint: string): () => void {
    let release = () => {}
    this.#holds.set(endpoint, new Promise(resolve => release = resolve))
    return () => {
      this.#holds.delete(endpoint)
      release()
    }
  }

  async released(endpoint: string) {
    await this.#holds.get(endpoint)
  }
}
