import type { TranslationCatalogue } from './translator'

/** Every language under its own name, in the order in which they are offered. */
export const languages = {
  'en-US': 'English',
  'id': 'Bahasa Indonesia',
  'cs': 'Čeština',
  'de': 'Deutsch',
  'es': 'Español',
  'fr': 'Français',
  'it': 'Italiano',
  'nl': 'Nederlands',
  'pl': 'Polski',
  'pt': 'Português',
  'sk': 'Slovenčina',
  'vi': 'Tiếng Việt',
  'ru': 'Русский',
  'uk': 'Українська',
  'ar': 'العربية',
  'ko': '한국어',
  'zh-CN': '中文(简体)',
  'ja-JP': '日本語',
  'ja-KS': '日本語 (関西弁)',
  'zh-TW': '繁體中文',
  'da': 'Dansk',
  'nb': 'Norsk Bokmål',
  'kab': 'Taqbaylit',
  'ug': 'ئۇيغۇرچە',
  'kn': 'ಕನ್ನಡ',
}

/** Nearly all of their texts are still English, so nobody gets them unasked. */
const scarcelyTranslated = ['da', 'nb', 'kab', 'ug', 'kn']

export const isScarcelyTranslated = (code: string) => scarcelyTranslated.includes(code)

/** What a start fetches: the texts of one language, with English in their gaps. */
const catalogues = import.meta.glob<{ default: TranslationCatalogue }>(['./??.ts', './???.ts', './??-??.ts'], { query: '?whole' })

export const loadCatalogue = (code: string) => catalogues[`./${code}.ts`]!()

/** The language for a device that speaks another or none of ours: the same one, in the same script, or English. */
export function matchLanguage(code: string, available = Object.keys(languages).filter(code => !isScarcelyTranslated(code))): string {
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
