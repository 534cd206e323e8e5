import type { World } from '../world'
import type { CustomEmoji } from '@/core/api/records/instance'
import type { TextEmoji } from '@/core/api/records/user'
import { Table } from '../table'
import { addressOf } from '../world'

export function tables() {
  return {
  /** custom emojis of other instances */
    remoteEmojis: new Table<CustomEmoji & { host: string }>(),
  }
}

/** The custom emojis that texts name between colons, as far as the author's instance has them. */
export function emojisIn(world: World, texts: (string | null)[], host: string | null): TextEmoji[] {
  const names = new Set(texts.flatMap(text => [...(text ?? '').matchAll(/:(\w+):/g)].map(match => match[1]!)))
  const known = emojisOf(world, host)
  return [...names].flatMap((name) => {
    const emoji = known.find(emoji => emoji.name === name)
    return emoji ? [{ name, url: addressOf(world, emoji.url) }] : []
  })
}

/** A reaction as it is stored, or null when it names no emoji: this instance's own carry an "@." behind the name. */
export function storedReaction({ meta }: World, reaction: string): string | null {
  const name = /^:(\w+)(?:@\.)?:$/.exec(reaction)?.[1]
  if (name)
    return meta.emojis.some(emoji => emoji.name === name) ? `:${name}@.:` : null
  return /^[\p{Emoji}\p{Emoji_Component}]+$/u.test(reaction) && reaction.length <= 40 ? reaction : null
}

/** The picture of a custom emoji in a stored reaction; none for a Unicode emoji. */
export function emojiOfReaction(world: World, reaction: string): TextEmoji | undefined {
  const [, name, host] = /^:(\w+)@(.+):$/.exec(reaction) ?? []
  if (!name || !host)
    return undefined
  const url = emojisOf(world, host === '.' ? null : host).find(emoji => emoji.name === name)?.url
  return url ? { name: `${name}@${host}`, url: addressOf(world, url) } : undefined
}

function emojisOf({ meta, db }: World, host: string | null): TextEmoji[] {
  return host === null ? meta.emojis : db.remoteEmojis.filter(emoji => emoji.host === host)
}
