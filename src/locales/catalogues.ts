import type { TranslationCatalogue } from './translator'

/** Nearly all of their texts are still English, so nobody gets them unasked. */
const scarcelyTranslated = ['da', 'nb', 'kab', 'ug', 'kn']

export const isScarcelyTranslated = (code: string) => scarcelyTranslated.includes(code)

interface Texts { default: Partial<TranslationCatalogue> }

/** What a start fetches: the texts of one language, with English in their gaps. */
const catalogues = import.meta.glob<Texts>(['./??.ts', './???.ts', './??-??.ts'], { query: '?start' })
/** The sections that only some pages read. */
const furtherTexts = import.meta.glob<Texts>(['./??.ts', './???.ts', './??-??.ts'], { query: '?further' })

const codes = Object.keys(catalogues).map(file => file.slice('./'.length, -'.ts'.length))

export const hasCatalogue = (code: string) => codes.includes(code)

export const loadCatalogue = (code: string) => catalogues[`./${code}.ts`]!()

export const loadFurtherCatalogue = (code: string) => furtherTexts[`./${code}.ts`]!()

/** The language for a device that speaks another or none of ours: the same one, in the same script, or English. */
export function matchLanguage(code: string, available = codes.filter(code => !isScarcelyTranslated(code))): string {
  const written = (code: string) => {
    const { language, script } = new Intl.Locale(code).maximize()
    return `${language}-${script}`
  }
  try {
    return available.find(other => other.toLowerCase() === code.toLowerCase())
      ?? available.find(other => written(other) === written(code))
      ?? 'en-US'
  }
  catch {
    console.warn(`"${code}" names no language`)
    return 'en-US'
  }
}
