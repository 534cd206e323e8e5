import type { Plugin } from 'vite'
import type { EmojiDef } from '../src/notes/emoji/emojiTable'
import { createRequire } from 'node:module'

const require = createRequire(import.meta.url)
const moduleName = 'virtual:emoji-table'

const emojiExpression = new RegExp(require('@twemoji/parser/dist/lib/regex').default.source)

/** Newer emoji have no picture yet. */
const newestVersion = 14

/** The categories of the emoji picker, each with the number of its group in the Unicode list. */
const groups: Record<EmojiDef['category'], number> = {
  face: 0,
  people: 1,
  animals_and_nature: 3,
  food_and_drink: 4,
  activity: 6,
  travel_and_places: 5,
  objects: 7,
  symbols: 8,
  flags: 9,
}

/** By subgroup of that list: hearts and bubbles, and what is seen in the sky, stand where people look for them. */
const moved: Record<number, EmojiDef['category'] | undefined> = {
  14: 'symbols',
  15: 'symbols',
  59: 'animals_and_nature',
}

interface ListedEmoji {
  emoji: string
  hexcode: string
  label: string
  tags?: string[]
  group?: number
  subgroup?: number
  order?: number
  version: number
}

/** By the code points of an emoji. */
type ShortNames = Record<string, string | string[] | undefined>

/** Serves `virtual:emoji-table`: what the emoji picker offers and searches, made from the published list. */
export function emojiTable(): Plugin {
  return {
    name: 'emoji-table',
    resolveId: id => id === moduleName ? `\0${id}` : undefined,
    load: id => id === `\0${moduleName}` ? `export default ${JSON.stringify(listEmoji())}` : undefined,
  }
}

export function listEmoji(): EmojiDef[] {
  const listed: ListedEmoji[] = require('emojibase-data/en/data.json')
  const shortNames: ShortNames = require('emojibase-data/en/shortcodes/emojibase.json')
  const familiarNames: ShortNames = require('emojibase-data/en/shortcodes/github.json')
  const wanted = listed
    .filter(({ version }) => version <= newestVersion)
    .sort((a, b) => (a.order ?? 0) - (b.order ?? 0))
  return (Object.entries(groups) as [EmojiDef['category'], number][]).flatMap(([category, group]) => wanted
    .filter(({ group: listed, subgroup }) => subgroup !== undefined && moved[subgroup] ? moved[subgroup] === category : listed === group)
    .map(({ emoji, hexcode, label, tags = [] }) => {
      const names = [shortNames[hexcode] ?? []].flat()
      const familiar = [familiarNames[hexcode] ?? []].flat()
      const name = names.find(name => familiar.includes(name)) ?? familiar[0] ?? names[0]!
      const words = new Set([...tags, ...names, label].map(word => word.toLowerCase().replaceAll(' ', '_')))
      // What begins the name is found by the name.
      return { category, char: readableForm(emoji), name, keywords: [...words].filter(word => !name.startsWith(word)) }
    }))
}

/**
 * The list writes a variation selector after each emoji. It stays where it makes an emoji of what is text by default,
 * unless the emoji has its picture under the form without.
 */
function readableForm(emoji: string): string {
  const qualified = emoji.replace(/^(\p{Emoji_Presentation})\uFE0F$/u, '$1')
  return qualified.match(emojiExpression)?.[0] === qualified ? qualified : emoji.replaceAll('\uFE0F', '')
}
