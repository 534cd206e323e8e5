import type { Endpoint, Params } from './endpoints'
import { apiRequest, isAPIError } from './request'

/** Has something deleted, or taken out of something else. Where it isn't there any more, that is done. */
export async function requestDeletion<E extends Endpoint>(endpoint: E, params: Params<E>): Promise<void> {
  try {
    await apiRequest(endpoint, params)
  }
  catch (error) {
    // A server that doesn't know how to delete it has deleted nothing.
    if (!isAPIError(error) || !/^NO_SUCH_(?!ENDPOINT)/.test(error.code ?? ''))
      throw error
  }
}
