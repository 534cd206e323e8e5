/*
 * Compares the emoji search with a plain substring filter over the same entries and queries. The
 * custom emoji and the built-in table go into one list, and the filter looks at names alone, so
 * the ratio shows what ranking and aliases may add at most.
 */
import type { Measure } from './bench'
import { entriesOf, searchEntries } from '@/compose/autocomplete/emojiEntries'
import { listEmoji } from '../build/emojiTable'
import { timesOf } from './bench'

const words = ['party', 'heart', 'smiling', 'blob_cat', 'nothing']

/** Looking for emoji after each letter of a few words, with 2,000 custom emoji. */
export const suggestions: Measure = async () => {
  const entries = [
    ...entriesOf(Array.from({ length: 2000 }, (_, index) => ({ name: `blob_${['cat', 'dog', 'fox'][index % 3]}_${index}`, emoji: `:${index}:`, aliases: [] }))),
    ...entriesOf(listEmoji().map(({ char, name, keywords }) => ({ name, emoji: char, aliases: keywords }))),
  ]
  // Each beginning of a word is a query, as in typing: "party" gives p, pa, par, part and party.
  // The five words make 32 queries.
  const queries = words.flatMap(word => Array.from(word, (_, index) => word.slice(0, index + 1)))
  const [client, yardstick] = timesOf(
    () => queries.forEach(query => searchEntries(entries, query)),
    () => queries.forEach(query => entries.filter(({ name }) => name.includes(query))),
  )
  return [{ what: 'Emoji suggestions: a search ÷ one plain filter', client: client!, yardstick, unit: 'ms', most: 1.5 }]
}
