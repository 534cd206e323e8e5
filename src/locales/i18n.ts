import type { TranslationCatalogue } from './translator'
import { languages, matchLanguage } from './languages'
import { Translator } from './translator'

/** The texts of the screens. Empty until `loadLanguage` has run: read them when something is drawn, not when a module loads. */
export const i18n = new Translator({} as TranslationCatalogue)

/** Language code and display name of every catalogue. */
export const languageList = Object.entries(languages).map(([code, { name }]) => [code, name] as const)

// eslint-disable-next-line import/no-mutable-exports -- whoever imports it sees the language in effect
export let currentLanguage = 'en-US'

let markLoaded: () => void
/** Resolves once there are texts to show. */
export const languageLoaded = new Promise<void>(resolve => markLoaded = resolve)

/** Fills `i18n` with the catalogue that suits the code best, and gives back the code of that one. */
export async function loadLanguage(code: string): Promise<string> {
  currentLanguage = matchLanguage(code)
  const { default: catalogue } = await languages[currentLanguage].load()
  Object.assign(i18n.ts, catalogue)
  markLoaded()
  return currentLanguage
}
