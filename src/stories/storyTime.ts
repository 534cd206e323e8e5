import { serverNow } from '@/core/api/serverTime'
import { i18n } from '@/locales/i18n'

const hour = 60 * 60_000

/** When a story was posted: in hours, and after a day by its date. */
export function storyTime(createdAt: string | undefined, now = serverNow()): string {
  if (!createdAt)
    return ''
  const hours = Math.floor((now - Date.parse(createdAt)) / hour)
  if (hours < 1)
    return i18n.ts._quibs.now
  return hours < 24 ? i18n.t('_quibs.hoursAgo', { n: hours }) : new Date(createdAt).toLocaleDateString()
}
