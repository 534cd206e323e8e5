import type { MessagingMessage } from '@/core/api/records/messaging'

export interface ReactionChip {
  emoji: string
  count: number
  isMine: boolean
  title: string
}

/** The reactions that somebody still gives, the most frequent first. */
export function reactionChips({ reactionCounts = {}, userReactions }: Pick<MessagingMessage, 'reactionCounts' | 'userReactions'>): ReactionChip[] {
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
    return count === 1 ? '1 person reacted' : `${count} people reacted`
  if (count === 1)
    return 'You reacted'
  return count === 2 ? 'You and 1 other' : `You and ${count - 1} others`
}
