import type { Endpoint, Params, Result } from '@/core/api/endpoints'
import { apiRequest } from '@/core/api/request'

/** What people ask for to get in goes out in nobody's name: a sign-in that has ended would be refused whatever came with it. */
export function askAsVisitor<E extends Endpoint, P extends Params<E>>(endpoint: E, params: P): Promise<Result<E, P>> {
  return apiRequest(endpoint, params, null)
}
