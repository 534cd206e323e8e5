import type english from './en-US'

/** The texts of one language: strings in nested sections. English is the master and defines the keys. */
export type TranslationCatalogue = typeof english

/** What another language says itself: any of English's texts, and no others. English shows where it says nothing. */
export type Translation<T = TranslationCatalogue> = { [Key in keyof T]?: T[Key] extends string ? string : Translation<T[Key]> }

/** The dotted keys of a catalogue's texts, such as `_cw.chars`. */
type TextPath<T> = { [Key in keyof T & string]: T[Key] extends string ? Key : `${Key}.${TextPath<T[Key]>}` }[keyof T & string]

/** letters of Hebrew, Arabic and the like */
const fromTheRight = /[\u0590-\u08FF]/

export type TextValues = Record<string, string | number>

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
      return Object.entries(values).reduce(
        // A function, because "$&" in somebody's name isn't meant for `replace`.
        (text, [name, value]) => text.replace(`{${name}}`, (_, start: number) =>
          // A sentence runs the way of its own words, and the first letter would say which. Later values stay as they are: people copy them.
          fromTheRight.test(`${found}${value}`) && !/\p{L}/u.test(text.slice(0, start)) ? `\u2068${value}\u2069` : value.toString()),
        found,
      )
    }
    catch {
      console.warn(`missing localization '${key}'`)
      return key
    }
  }
}
