/*
 * Keeps posted hashtags in storage as one list without duplicates.
 */
import { readStored, writeStored } from '@/core/storage'
import { parsedText } from '@/notes/markup/parsedText'

/** The hashtags that were posted from this device, newest first. */
export function readHashtagHistory(): string[] {
  const hashtags = readStored('hashtags')
  return Array.isArray(hashtags) ? hashtags.filter(hashtag => typeof hashtag === 'string') : []
}

export function rememberHashtags(text: string): void {
  const posted = parsedText(text).flatMap(node => node.type === 'hashtag' ? [node.props.hashtag] : [])
  // A Set keeps the first place of each value: posting "b" when "a", "b" are stored gives "b",
  // "a".
  if (posted.length)
    writeStored('hashtags', [...new Set([...posted, ...readHashtagHistory()])])
}
