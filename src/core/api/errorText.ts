import { i18n } from '@/locales/i18n'

/** What people read when something went wrong: the message and, for the support, its id. */
export function errorText(error: unknown): string {
  if (typeof error === 'string' && error)
    return error
  if (isUnanswered(error))
    return i18n.ts.serverIsDead
  const { message, id, info } = (error ?? {}) as { message?: unknown, id?: unknown, info?: { param?: unknown } }
  const reason = typeof info?.param === 'string' ? `${message} (${info.param})` : message
  return [reason, id].filter(line => typeof line === 'string' && line).join('\n') || i18n.ts.somethingHappened
}

/** Nobody answered a request, or a gateway did in a page of its own. Each browser has other words for it. */
export function isUnanswered(error: unknown): boolean {
  return error instanceof SyntaxError || (error instanceof DOMException && error.name === 'TimeoutError')
    || (error instanceof TypeError && /fetch|load failed/i.test(error.message))
}
