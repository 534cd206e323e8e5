import type { Endpoint, Params, Result } from './endpoints'
import { readStored, writeStored } from '../storage'
import { parseAnswer } from './parseAnswer'

declare global {
  interface Window {
    /** The host page's request, and its answer as text: promised, and once it's there. */
    askedAhead?: { request: string, answer: Promise<string>, text?: string }
  }
}

const textOf = (endpoint: Endpoint, params: unknown) => JSON.stringify([endpoint, params])

/** The host page sends this request at the next start, before any of the client's code is there. */
export function askAheadNextTime<E extends Endpoint>(endpoint: E, params: Params<E>): void {
  const request = textOf(endpoint, params)
  // Writing costs time, and this is said at every start.
  if (readStored('firstRequest') !== request)
    writeStored('firstRequest', request)
}

/** The answer to the host page's request, for the first who would ask the same: at once, if it's there. */
export function takeAskedAhead<E extends Endpoint>(endpoint: E, params: Params<E>): Result<E, Params<E>> | Promise<Result<E, Params<E>>> | undefined {
  const { askedAhead } = window
  // Whoever comes later wants the present state.
  delete window.askedAhead
  if (askedAhead?.request === textOf(endpoint, params))
    return askedAhead.text ? parseAnswer(askedAhead.text) : askedAhead.answer.then(parseAnswer)
}
