import type english from './en-US'

/** The texts of one language: strings in nested sections. English is the master and defines the keys. */
export type TranslationCatalogue = typeof english

/** What another language says itself: any of English's texts, and no others. English shows where it says nothing. */
export type Translation<T = TranslationCatalogue> = { [Key in keyof T]?: T[Key] extends string ? string : Translation<T[Key]> }

/** The dotted keys of a catalogue's texts, such as `_cw.chars`. */
type TextPath<T> = { [Key in keyof T & string]: T[Key] extends string ? Key : `${Key}.${TextPath<T[Key]>}` }[keyof T & string]

export type TextValues = Record<string, string | number>

/** letters of Hebrew, Arabic and the like */
const fromTheRight = /[\u0590-\u08FF]/

/** Puts the values into a sentence. It runs the way of its own words, and what they say in it the way of theirs. */
export function fill(sentence: string, values: TextValues): string {
  return Object.entries(values).reduce((text, [name, value]) => text.replace(`{${name}}`, (_, start: number) => {
    const written = value.toString()
    // In front of the first word a name from the left would turn an Arabic sentence, too. Later on people copy what stands there.
    const isInFront = !/\p{L}/u.test(text.slice(0, start))
    return fromTheRight.test(isInFront ? sentence + written : written) ? `\u2068${written}\u2069` : written
  }), sentence)
}

export class Translator<Catalogue extends object = TranslationCatalogue> {
  readonly ts: Catalogue

  constructor(catalogue: Catalogue) {
    this.ts = catalogue
    this.t = this.t.bind(this)
  }

  /** The text under a dotted key, its placeholders filled; the key itself when that fails. */
  t(key: TextPath<Catalogue>, values?: TextValues): string {
    try {
      let found: unknown = this.ts
      for (const name of key.split('.'))
        found = (found as Record<string, unknown>)[name]
      if (!values)
        return found as string
      if (typeof found !== 'string')
        throw new TypeError('not a text')
      return fill(found, values)
    }
    catch {
      console.warn(`missing localization '${key}'`)
      return key
    }
  }
}
