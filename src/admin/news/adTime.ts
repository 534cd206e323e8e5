const day = 24 * 60 * 60_000

/** When an ad ends, for a date field: the day in UTC, and nothing for an ad without an end. */
export function endDay(expiresAt: string | number | null): string {
  const time = new Date(expiresAt ?? 0).getTime()
  return time ? new Date(time).toISOString().slice(0, 10) : ''
}

/** Its moment in milliseconds, 0 for no end. Only another day changes the exact time that it had. */
export function endTime(chosenDay: string, before: string | number | null): number {
  if (chosenDay === endDay(before))
    return new Date(before ?? 0).getTime() || 0
  const midnight = Date.parse(`${chosenDay}T00:00:00Z`)
  return Number.isNaN(midnight) ? 0 : Math.trunc(midnight / day) * day
}
