import { i18n } from '@/locales/i18n'
import { isAPIError } from './request'

/** What people read when something went wrong: the message and, for the support, its id. */
export function errorText(error: unknown): string {
  if (typeof error === 'string' && error)
    return error
  const { message, id } = (error ?? {}) as { message?: unknown, id?: unknown }
  return [message, id].filter(line => typeof line === 'string' && line).join('\n') || i18n.ts.somethingHappened
}

/** The server's whole record where its details help; any other failure in words. */
export function errorDetails(error: unknown): string {
  return isAPIError(error) && Object.keys(error).length ? JSON.stringify(error) : errorText(error)
}
