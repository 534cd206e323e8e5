import type { TextEmoji } from '@/core/api/records/user'
import { computed } from 'vue'
import { buildSettings } from '@/core/buildSettings'
import { instanceUrl } from '@/core/instance/address'
import { $instance } from '@/core/instance/instanceMeta'

const emojiImageBase = buildSettings.emojiImageBase || instanceUrl

/** The picture of a Unicode emoji. A lone variation selector has none. */
export function unicodeEmojiUrl(emoji: string): string | undefined {
  const codes = Array.from(emoji, character => character.codePointAt(0)!.toString(16))
  const names = codes.includes('200d') ? codes : codes.filter(code => code !== 'fe0f')
  return names.length ? `${emojiImageBase}/twemoji/${names.join('-')}.svg` : undefined
}

const instanceEmojiByName = computed(() => new Map($instance.emojis?.map(emoji => [emoji.name, emoji])))

/** Looks a custom emoji up by its name: in the list that came with the text, if any, and nowhere else. */
export function findCustomEmoji(name: string, customEmojis?: readonly TextEmoji[] | null): TextEmoji | undefined {
  return customEmojis ? customEmojis.find(emoji => emoji.name === name) : instanceEmojiByName.value.get(name)
}
