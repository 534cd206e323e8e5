/*
 * Loads the real catalogues, first to compare each offered language's keys with the English ones,
 * then to follow what `loadLanguage` puts into the shared `i18n`.
 */
import { expect, it } from 'vitest'
import { loadCatalogue, loadFurtherCatalogue } from './catalogues'
import german from './de'
import english from './en-US'
import { i18n, loadLanguage } from './i18n'
import { languageList } from './languages'

interface Texts { [key: string]: string | Texts }

function keysOf(texts: Texts): string[] {
  return Object.entries(texts).flatMap(([key, value]) => typeof value === 'string' ? key : keysOf(value).map(inner => `${key}.${inner}`))
}

it.each(languageList)('%s, %s, has all texts, in the order of the English ones', async (code) => {
  const [start, further] = await Promise.all([loadCatalogue(code), loadFurtherCatalogue(code)])
  const texts = { ...start.default, ...further.default } as Texts
  // The top-level keys are taken in English order, as the texts come in two halves. Within a
  // section, the catalogue's own order is compared.
  expect(Object.keys(english).flatMap(key => keysOf({ [key]: texts[key]! }))).toEqual(keysOf(english))
})

it('speaks a language, and English in its gaps', async () => {
  expect(await loadLanguage('de')).toBe('de')
  expect(i18n.ts.today).toBe(german.today)
  // A Danish voice must not read English.
  expect(await loadLanguage('da')).toBe('en-US')
  // These texts replace the German ones in the same `i18n.ts`.
  expect(i18n.ts._lang_).toBe('Dansk')
  expect(i18n.ts.today).toBe(english.today)
})
