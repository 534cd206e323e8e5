/**
 * Formats a timestamp with one formatter, built on first use and then kept; an invalid date gives
 * no text, where format would throw.
 */
let inDeviceLocale: Intl.DateTimeFormat | undefined

/** Hour and minute. */
export function chatTime(createdAt: string): string {
  inDeviceLocale ??= new Intl.DateTimeFormat(undefined, { hour: '2-digit', minute: '2-digit' })
  const date = new Date(createdAt)
  return Number.isNaN(date.getTime()) ? '' : inDeviceLocale.format(date)
}
