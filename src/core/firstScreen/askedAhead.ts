import type { Endpoint, Params, Result } from '../api/endpoints'
import { parseAnswer } from '../api/parseAnswer'
import { learnServerTime } from '../api/serverTime'
import { readStored, writeStored } from '../storage'
import { firstContent } from './firstContent'

const textOf = (endpoint: Endpoint, params: unknown) => JSON.stringify([endpoint, params])

/** The host page sends this request at the next start, before any of the client's code is there. */
export function askAheadNextTime<E extends Endpoint>(endpoint: E, params: Params<E>): void {
  keepRequest(textOf(endpoint, params))
}

/** Nothing on the first screen would take the answer. */
export const askNothingAheadNextTime = (): void => keepRequest('')

function keepRequest(request: string): void {
  // Writing costs time, and this is said at every start.
  if (readStored('firstRequest') !== request)
    writeStored('firstRequest', request)
}

// Whoever comes later wants the present state.
void firstContent.then(() => delete window.askedAhead)

/** The answer to the host page's request, for the first who would ask the same: at once, if it's there. */
export function takeAskedAhead<E extends Endpoint>(endpoint: E, params: Params<E>): Result<E, Params<E>> | Promise<Result<E, Params<E>>> | undefined {
  const { askedAhead } = window
  if (askedAhead?.request !== textOf(endpoint, params))
    return
  delete window.askedAhead
  const read = (text: string) => {
    learnServerTime(askedAhead.date)
    return parseAnswer(text)
  }
  return askedAhead.text ? read(askedAhead.text) : askedAhead.answer.then(read)
}
