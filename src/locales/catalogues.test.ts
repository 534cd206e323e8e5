/*
 * Holds each catalogue in the folder against the English one. Nested texts are flattened to dotted
 * keys, so that two catalogues can be compared key by key, and the same checks run once per
 * language. The check for texts left in English is skipped where isScarcelyTranslated says so.
 */
import { describe, expect, it } from 'vitest'
import { isScarcelyTranslated } from './catalogues'
import english from './en-US'
import { keysOfScreens } from './textsOfScreens'

interface Texts { [key: string]: string | Texts }

/**
 * The patterns match names with a hyphen or of two or three characters, such as en-US.ts and
 * ar.ts, so a new language is tested without being listed. Loading is eager because describe.each
 * needs the texts while tests are being collected.
 */
const catalogues = import.meta.glob<Texts>(['./*-*.ts', './??.ts', './???.ts'], { import: 'default', eager: true })
function textsOf(texts: Texts, path = ''): [string, string][] {
  return Object.entries(texts).flatMap(([key, value]) =>
    typeof value === 'object' ? textsOf(value, `${path}${key}.`) : [[path + key, value] as [string, string]])
}
/**
 * Sorted, because a translation may name its placeholders in another order.
 */
const placeholdersOf = (text: string) => text.match(/\{\w+\}/g)?.sort() ?? []
const master = new Map(textsOf(english))

/** Kansai speakers read "default" there, without its value. */
const losesItsValue = ['ja-KS defaultValueIs']

/**
 * A text such as "{a} / {b}" has no letter left without its placeholders, so no translation of it
 * is demanded.
 */
const hasWords = (text: string) => /\p{L}/u.test(text.replace(/\{\w+\}/g, ''))
const dailyKeys = keysOfScreens([...master.keys()]).filter(key => hasWords(master.get(key)!))

describe.each(Object.entries(catalogues).map(([file, texts]) => [file.slice(2, -3), textsOf(texts)] as const))('%s', (language, texts) => {
  it('has only texts, none of them empty', () => {
    expect(texts.filter(([, text]) => typeof text !== 'string' || !text.trim())).toEqual([])
  })

  it('knows only keys that English has', () => {
    expect(texts.map(([key]) => key).filter(key => !master.has(key))).toEqual([])
  })

  it('has the placeholders of the English text, each once', () => {
    // Wrong are a repeated name, a brace outside a placeholder, and names that differ from the
    // English ones. "{n} of {n}" gives two names but a set of one, and fails.
    const wrong = texts.filter(([key, text]) => {
      const names = placeholdersOf(text)
      return new Set(names).size < names.length
        || /[{}]/.test(text.replace(/\{\w+\}/g, ''))
        || (names.join() !== placeholdersOf(master.get(key) ?? '').join() && !losesItsValue.includes(`${language} ${key}`))
    })
    expect(wrong).toEqual([])
  })

  it.skipIf(isScarcelyTranslated(language))('leaves nothing in English on the main screens', () => {
    const own = new Set(texts.map(([key]) => key))
    expect(dailyKeys.filter(key => !own.has(key))).toEqual([])
  })
})
