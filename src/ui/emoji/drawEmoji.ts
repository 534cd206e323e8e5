import type { VNode } from 'vue'
import type { TextEmoji } from '@/core/api/records/user'
import { h } from 'vue'
import { shownImageUrl } from '@/core/instance/mediaProxy'
import { $store } from '@/core/stores/preferences'
import { safeWebAddress } from '@/core/text/links'
import { findCustomEmoji, unicodeEmojiUrl } from './emojiImage'
import './emoji.css'

interface EmojiProps {
  /** a Unicode emoji, or a custom emoji's name between colons */
  emoji: string
  /** keeps custom emoji as high as Unicode ones */
  normal?: boolean
  /** leaves the size to the surroundings */
  noStyle?: boolean
  /** the only custom emoji that count; without it the instance's own list serves */
  customEmojis?: readonly TextEmoji[] | null
  isReaction?: boolean
}

/** For texts, which hold hundreds of emoji: none of them needs a component of its own. */
export function drawEmoji({ emoji, normal, noStyle, customEmojis, isReaction }: EmojiProps): VNode {
  const custom = emoji.startsWith(':')
  const src = custom ? customPicture(emoji, customEmojis) : unicodePicture(emoji, isReaction)
  // The instance's own ones are listed as `:name@.:`.
  const name = emoji.replace('@.:', ':')
  return src
    ? h('img', { class: ['ov-emoji', { custom, normal, noStyle }], src, alt: name, title: name, decoding: 'async' })
    : h('span', name)
}

const { useOsNativeEmojis } = $store.reactiveState

function customPicture(emoji: string, customEmojis: EmojiProps['customEmojis']): string | undefined {
  return shownImageUrl(safeWebAddress(findCustomEmoji(emoji.slice(1, -1), customEmojis)?.url))
}

function unicodePicture(emoji: string, isReaction = false): string | undefined {
  return useOsNativeEmojis.value && !isReaction ? undefined : unicodeEmojiUrl(emoji)
}
