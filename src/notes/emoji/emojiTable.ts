import type { TranslationCatalogue } from '@/locales/translator'
import table from 'virtual:emoji-table'

/** One emoji of the Unicode standard, as the picker and the autocomplete offer it. */
export interface EmojiDef {
  category: keyof TranslationCatalogue['_emojiCategories']
  /** the emoji itself, inserted and sent unchanged */
  char: string
  /** its short name, such as `heart_eyes` */
  name: string
  keywords: string[]
}

/** By category. Load this module on demand only: the table is large. */
export const emojilist: readonly EmojiDef[] = table

export const unicodeEmojiCategories = [...new Set(table.map(({ category }) => category))]
