import type { Endpoint, Params, Result } from './endpoints'
import { $i } from '../account/account'
import { instanceUrl } from '../instance/address'
import { parseAnswer } from './parseAnswer'
import { learnServerTime } from './serverTime'

/** Who waits longer sees nothing but a screen that is stuck. */
const longestWait = 30_000

const apiErrorMark = Symbol('API error')

/** `signedOut`: the server doesn't take the credential of the signed-in account any more. `busy`: it has been asked too much lately. */
type Reason = 'refused' | 'signedOut' | 'busy'

/** The server's own account of why it refused a request. */
export interface APIError {
  readonly [apiErrorMark]: Reason
  /** for people */
  message?: string
  /** such as `NO_SUCH_NOTE` */
  code?: string
  /** a UUID that names the kind of the error */
  id?: string
  info?: { param?: string, [detail: string]: unknown }
}

/**
 * Whether the server has said itself that it hasn't done what it was asked for. After anything else that goes wrong, such
 * as when it fails in the middle or a gateway answers in its place, the request may have got there.
 */
export function isAPIError(error: unknown): error is APIError {
  return typeof error === 'object' && error !== null && apiErrorMark in error
}

/** Whether the same request would be refused later, too, as when the thing that it's about is gone. */
export const isRefusedForGood = (error: unknown): error is APIError => isAPIError(error) && error[apiErrorMark] === 'refused'

/** Whether people have to sign in again before the server listens to them. */
export const isSignedOut = (error: unknown): error is APIError => isAPIError(error) && error[apiErrorMark] === 'signedOut'

interface APIClientOptions {
  /** scheme, host and port of the server */
  origin: string
  /** none for a visitor */
  credential?: string | null
  fetch?: typeof fetch
}

export interface RequestOptions {
  /** The request outlives the page that sends it. */
  keepalive?: boolean
  /** in milliseconds, for what keeps the server busy */
  patience?: number
}

/** Talks to one server as one account. The app's own requests go through `apiRequest`. */
export class APIClient {
  readonly origin: string
  readonly credential?: string | null
  private readonly fetch: typeof fetch

  constructor({ origin, credential, fetch = (...request) => globalThis.fetch(...request) }: APIClientOptions) {
    this.origin = origin
    this.credential = credential
    this.fetch = fetch
  }

  /** A credential given here, null included, stands in for the client's own. */
  async request<E extends Endpoint, P extends Params<E>>(
    endpoint: E,
    params?: P,
    credential: string | null | undefined = this.credential,
    { keepalive = false, patience = longestWait }: RequestOptions = {},
  ): Promise<Result<E, P>> {
    const waiting = new AbortController()
    const timer = setTimeout(() => waiting.abort(new DOMException('No answer came', 'TimeoutError')), patience)
    try {
      return await this.send(endpoint, params, credential, { keepalive, signal: waiting.signal })
    }
    finally {
      clearTimeout(timer)
    }
  }

  private async send(endpoint: Endpoint, params: object | undefined, credential: string | null | undefined, options: RequestInit): Promise<any> {
    const response = await this.fetch(`${this.origin}/api/${endpoint}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ...params, i: credential }),
      credentials: 'omit',
      cache: 'no-cache',
      ...options,
    })
    if (this.origin === instanceUrl)
      learnServerTime(response.headers.get('Date'))
    if (response.status === 204)
      return null
    const answer = parseAnswer(await response.text(), { isOwn: endpoint.startsWith('i/registry/') })
    if (response.status === 200)
      return answer
    const { error } = answer ?? {}
    const isRefusal = response.status < 500 && !!(error?.code || error?.id || error?.message)
    const isOwn = !!$i && credential === $i.token
    // eslint-disable-next-line no-throw-literal -- callers show and compare the server's record
    throw isRefusal ? { ...error, [apiErrorMark]: reasonOf(response.status, isOwn) } satisfies APIError : { ...error }
  }
}

function reasonOf(status: number, isOwn: boolean): Reason {
  if (status === 429)
    return 'busy'
  return status === 401 && isOwn ? 'signedOut' : 'refused'
}

const client = new APIClient({ origin: instanceUrl, credential: $i?.token })

/** Asks the instance for something, as the signed-in account unless another credential (or null) is given. */
export function apiRequest<E extends Endpoint, P extends Params<E>>(
  endpoint: E,
  params?: P,
  credential?: string | null,
  options?: RequestOptions,
): Promise<Result<E, P>> {
  return client.request(endpoint, params, credential, options)
}
