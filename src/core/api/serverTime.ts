/** How far the server's clock is ahead of this device's, in milliseconds. */
let lead = 0

/** Takes the server's time from the `Date` of an answer. Small differences are those of the way, and of whole seconds. */
export function learnServerTime(date: string | null | undefined): void {
  const difference = Date.parse(date ?? '') - Date.now()
  if (!Number.isNaN(difference))
    lead = Math.abs(difference) < 10_000 ? 0 : difference
}

/** What time it is, also on a device whose own clock is wrong. For whatever the server reckons with, too. */
export const serverNow = () => Date.now() + lead
