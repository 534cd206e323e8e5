import type { Plugin } from 'vite'
import type { EmojiDef } from '../src/notes/emoji/emojiTable'
import { createRequire } from 'node:module'

const require = createRequire(import.meta.url)
const moduleName = 'virtual:emoji-table'

const emojiExpression = new RegExp(require('twemoji-parser/dist/lib/regex').default.source)

/** Newer emoji have no picture yet. */
const newestVersion = 14

/** The categories of the emoji picker, each with the number of its group in the Unicode list. */
const groups: Record<string, number> = {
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

interface ListedEmoji {
  emoji: string
  hexcode: string
  label: string
  tags?: string[]
  group?: number
  order?: number
  version: number
}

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
  const shortNames: Record<string, string | string[]> = require('emojibase-data/en/shortcodes/emojibase.json')
  const wanted = listed
    .filter(({ version }) => version <= newestVersion)
    .sort((a, b) => (a.order ?? 0) - (b.order ?? 0))
  return Object.entries(groups).flatMap(([category, group]) => wanted
    .filter(emoji => emoji.group === group)
    .map(({ emoji, hexcode, label, tags = [] }) => {
      const [name, ...otherNames] = [shortNames[hexcode]].flat()
      const keywords = new Set([...tags, ...otherNames, label.toLowerCase()])
      keywords.delete(name)
      keywords.delete(name.replaceAll('_', ' '))
      return { category, char: readableForm(emoji), name, keywords: [...keywords] }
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
