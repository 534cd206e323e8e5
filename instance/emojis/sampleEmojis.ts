/*
 * Supplies sample emojis, some of this instance and some of another, with pictures found by name.
 */
import type { CustomEmoji } from '@/core/api/records/instance'

/**
 * The name serves as id too, so names must stay unique within a list.
 */
function emoji(name: string, category: string | null, ...aliases: string[]): CustomEmoji {
  return { id: name, name, category, aliases, url: `/emoji/${name}.svg` }
}

export const emojis: CustomEmoji[] = [
  emoji('party', 'Faces', 'celebrate', 'birthday'),
  emoji('thinking_hard', 'Faces', 'hmm'),
  emoji('sleepy', 'Faces', 'tired', 'night'),
  emoji('hug', 'Faces', 'thanks'),
  emoji('otter', 'Animals', 'river'),
  emoji('foxy', 'Animals', 'fox'),
  emoji('meow', 'Animals', 'cat'),
  emoji('love_it', 'Signs', 'heart'),
  emoji('ship_it', 'Signs', 'boat', 'done'),
  emoji('yes', 'Signs', 'ok', 'check'),
  emoji('no', 'Signs', 'cross'),
  emoji('coffee_time', null, 'break'),
]

/**
 * The host ties these to a sample instance; emojis in a remote author's text are looked up by it.
 */
export const remoteEmojis: (CustomEmoji & { host: string })[] = [
  { ...emoji('feather', null), host: 'far.example', url: '/emoji/feather.svg' },
  { ...emoji('wow', null), host: 'far.example', url: '/emoji/wow.svg' },
]
