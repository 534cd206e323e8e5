/*
 * Turns the counts of a message's reactions into sorted chips, each with a title that says who
 * reacted. The reader's own reaction is part of the count, so the title takes it off again before
 * naming the others.
 */
import type { MessagingMessage } from '@/core/api/records/messaging'
import { i18n } from '@/locales/i18n'

export interface ReactionChip {
  emoji: string
  count: number
  isMine: boolean
  title: string
}

/** The reactions that somebody still gives, the most frequent first. */
export function reactionChips({ reactionCounts = {}, userReactions }: Pick<MessagingMessage, 'reactionCounts' | 'userReactions'>): ReactionChip[] {
  // The default above stands in for undefined only; null needs this one.
  return Object.entries(reactionCounts ?? {})
    .filter(([, count]) => count > 0)
    .sort(([, a], [, b]) => b - a)
    .map(([emoji, count]) => {
      const isMine = !!userReactions?.includes(emoji)
      return { emoji, count, isMine, title: titleOf(count, isMine) }
    })
}

function titleOf(count: number, isMine: boolean): string {
  if (!isMine)
    return count === 1 ? i18n.ts._messaging.onePersonReacted : i18n.t('_messaging.peopleReacted', { n: count })
  if (count === 1)
    return i18n.ts._messaging.youReacted
  // A count of 3 with one's own among them reads as two others.
  return count === 2 ? i18n.ts._messaging.youAndOneReacted : i18n.t('_messaging.youAndOthersReacted', { n: count - 1 })
}
