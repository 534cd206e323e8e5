import type { Endpoint, Params, Result } from './endpoints'
import { appLocalStorage, writeText } from '../storage'

declare global {
  interface Window {
    /** The host page's request and the promise of its answer. */
    askedAhead?: { request: string, answer: Promise<unknown> }
  }
}

const textOf = (endpoint: Endpoint, params: unknown) => JSON.stringify([endpoint, params])

/** The host page sends this request at the next start, before any of the client's code is there. */
export function askAheadNextTime<E extends Endpoint>(endpoint: E, params: Params<E>): void {
  const request = textOf(endpoint, params)
  // Writing costs time, and this is said at every start.
  if (appLocalStorage.getItem('firstRequest') !== request)
    writeText('firstRequest', request)
}

/** The answer to the host page's request, for the first who would ask the same. */
export function takeAskedAhead<E extends Endpoint>(endpoint: E, params: Params<E>): Promise<Result<E, Params<E>>> | undefined {
  const { askedAhead } = window
  // Whoever comes later wants the present state.
  delete window.askedAhead
  return askedAhead?.request === textOf(endpoint, params) ? askedAhead.answer as Promise<Result<E, Params<E>>> : undefined
}
