import { serverNow } from '@/core/api/serverTime'
import { i18n } from '@/locales/i18n'

/** Whole seconds, 0 when it's over; -1 for a poll without an end. */
export function secondsUntil(expiresAt: string | null): number {
  return expiresAt ? Math.floor(Math.max(new Date(expiresAt).getTime() - serverNow(), 0) / 1000) : -1
}

/** How long people can still vote, in the two largest units that matter. */
export function timeLeftText(seconds: number): string {
  const s = seconds % 60
  const m = Math.floor(seconds / 60) % 60
  const h = Math.floor(seconds / 3600) % 24
  const d = Math.floor(seconds / 86400)
  if (d)
    return i18n.t('_poll.remainingDays', { d, h })
  if (h)
    return i18n.t('_poll.remainingHours', { h, m })
  return m ? i18n.t('_poll.remainingMinutes', { m, s }) : i18n.t('_poll.remainingSeconds', { s })
}
