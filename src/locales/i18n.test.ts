import { expect, it } from 'vitest'
import { loadCatalogue } from './catalogues'
import german from './de'
import english from './en-US'
import { i18n, loadLanguage } from './i18n'
import { languageList } from './languages'

interface Texts { [key: string]: string | Texts }

function keysOf(texts: Texts): string[] {
  return Object.entries(texts).flatMap(([key, value]) => typeof value === 'string' ? key : keysOf(value).map(inner => `${key}.${inner}`))
}

it.each(languageList)('%s, %s, has all texts, in the order of the English ones', async (code) => {
  const { default: catalogue } = await loadCatalogue(code)
  expect(keysOf(catalogue)).toEqual(keysOf(english))
})

it('speaks a language, and English in its gaps', async () => {
  expect(await loadLanguage('de')).toBe('de')
  expect(i18n.ts._2fa.step1).toBe(german._2fa.step1)
  // A Danish voice must not read English.
  expect(await loadLanguage('da')).toBe('en-US')
  expect(i18n.ts._lang_).toBe('Dansk')
  expect(i18n.ts._2fa.step1).toBe(english._2fa.step1)
})
