import { i18n } from '@/locales/i18n'

const minute = 60
const hour = 60 * minute
const day = 24 * hour

/** Longest first; minutes and seconds are cut, everything longer goes to the nearest. */
const steps = [
  { from: 365 * day, unit: 365 * day, key: '_ago.yearsAgo', round: Math.round },
  { from: 30 * day, unit: 30 * day, key: '_ago.monthsAgo', round: Math.round },
  { from: 7 * day, unit: 7 * day, key: '_ago.weeksAgo', round: Math.round },
  { from: day, unit: day, key: '_ago.daysAgo', round: Math.round },
  { from: hour, unit: hour, key: '_ago.hoursAgo', round: Math.round },
  { from: minute, unit: minute, key: '_ago.minutesAgo', round: Math.floor },
  { from: 10, unit: 1, key: '_ago.secondsAgo', round: Math.floor },
] as const

/** How long ago `time` was, in words; both in milliseconds. */
export function relativeTime(time: number, now: number): string {
  const seconds = (now - time) / 1000
  for (const { from, unit, key, round } of steps) {
    if (seconds >= from)
      return i18n.t(key, { n: String(round(seconds / unit)) })
  }
  return seconds >= -1 ? i18n.ts._ago.justNow : i18n.ts._ago.future
}

let inDeviceLocale: Intl.DateTimeFormat | undefined

/** Date and time in full; nothing for what is no date. */
export function absoluteTime(date: Date): string {
  inDeviceLocale ??= new Intl.DateTimeFormat(undefined, { year: 'numeric', month: 'numeric', day: 'numeric', hour: 'numeric', minute: 'numeric', second: 'numeric' })
  return Number.isNaN(date.getTime()) ? '' : inDeviceLocale.format(date)
}
