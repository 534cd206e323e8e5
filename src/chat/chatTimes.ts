import { ref } from 'vue'
import { i18n, wordLocale } from '@/locales/i18n'

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

/** Whatever is drawn by it goes on by itself. */
const clock = ref(Date.now())
setInterval(() => clock.value = Date.now(), minute)

// Made once: a formatter takes longer than a hundred of its texts.
const formatters = new Map<string, Intl.DateTimeFormat>()

function format(date: Date, options: Intl.DateTimeFormatOptions, locale?: string): string {
  const key = JSON.stringify([locale, options])
  if (!formatters.has(key))
    formatters.set(key, new Intl.DateTimeFormat(locale, options))
  return Number.isNaN(date.getTime()) ? '' : formatters.get(key)!.format(date)
}

/** The time of day of a message. */
export const clockTime = (time: string) => format(new Date(time), { hour: 'numeric', minute: '2-digit', hour12: true })

/** How long ago, in as few letters as can be: `now`, `5m`, `3h`, `2d`, and then the date. */
export function shortAge(time: string, now = clock.value): string {
  const date = new Date(time)
  return shortSpan(now - date.getTime(), i18n.ts._messaging.now) ?? format(date, { month: 'short', day: 'numeric' }, wordLocale())
}

/** When somebody was last here, as far as the server has told: by the clock it would say less and less, though they may be here again. */
export function activityText(time: string | undefined, now = Date.now()): string {
  const span = time && shortSpan(now - Date.parse(time), '')
  return span === '' ? i18n.ts._messaging.activeNow : span ? i18n.t('_messaging.activeAgo', { time: span }) : i18n.ts.offline
}

/** Nothing from a week on. */
function shortSpan(span: number, none: string): string | undefined {
  if (span < minute)
    return none
  if (span < hour)
    return i18n.t('_messaging.minutes', { n: Math.floor(span / minute) })
  if (span < day)
    return i18n.t('_messaging.hours', { n: Math.floor(span / hour) })
  return span < 7 * day ? i18n.t('_messaging.days', { n: Math.floor(span / day) }) : undefined
}

/** Midnight, in local time, of the day on which something happened. */
export function dayOf(time: string | number): number {
  return new Date(time).setHours(0, 0, 0, 0)
}

/** What a day is called, given its midnight. Some days have 23 hours, some 25. */
export function dayLabel(midnight: number, now = clock.value): string {
  const date = new Date(midnight)
  const days = Math.round((dayOf(now) - midnight) / day)
  // A server's clock may be a little ahead.
  if (days === 0 || days === -1)
    return i18n.ts.today
  if (days === 1)
    return i18n.ts.yesterday
  if (days > 1 && days < 7)
    return format(date, { weekday: 'long' }, wordLocale())
  const isThisYear = date.getFullYear() === new Date(now).getFullYear()
  return format(date, { month: 'long', day: 'numeric', ...(isThisYear ? {} : { year: 'numeric' }) }, wordLocale())
}
