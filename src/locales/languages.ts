import type { TranslationCatalogue } from './translator'
import { loadEnglish } from '@/core/startup/loadedAhead'

interface Language {
  name: string
  load: () => Promise<{ default: TranslationCatalogue }>
}

/** The languages that can be chosen, in the order in which they are offered. */
export const languages: Record<string, Language> = {
  'en-US': { name: 'English', load: loadEnglish },
}

/** The catalogue for a language code: the exact one, else one of the same language, else English. */
export function matchLanguage(code: string, available = Object.keys(languages)): string {
  const wanted = code.toLowerCase()
  const language = wanted.split('-')[0]
  return available.find(other => other.toLowerCase() === wanted)
    ?? available.find(other => other.toLowerCase().split('-')[0] === language)
    ?? 'en-US'
}
