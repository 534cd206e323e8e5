import type { TranslationCatalogue } from './translator'
import { loadedAhead } from '@/core/firstScreen/loadedAhead'
import { readStored, writeStored } from '@/core/storage'
import { hasCatalogue, isScarcelyTranslated, loadCatalogue, loadFurtherCatalogue, matchLanguage } from './catalogues'
import { Translator } from './translator'

/** The texts of the screens. Empty until `loadLanguage` has run: read them when something is drawn, not when a module loads. */
export const i18n = new Translator({} as TranslationCatalogue)

// eslint-disable-next-line import/no-mutable-exports -- whoever imports it sees the language in effect
export let currentLanguage = 'en-US'

/** For dates in words: the chosen language, written as the device writes it if that speaks the same. */
export const wordLocale = () => matchLanguage(navigator.language) === currentLanguage ? navigator.language : currentLanguage

let choose: (code: string) => void
const chosenLanguage = new Promise<string>(resolve => choose = resolve)
let furtherTexts: Promise<void> | undefined

let markLoaded: () => void
/** Resolves once there are texts to show. */
export const languageLoaded = new Promise<void>(resolve => markLoaded = resolve)

/**
 * Fills `i18n` with the catalogue of that code, or the one that suits it best, and gives back the code of the language
 * that the texts speak: English, too, if the others can't be fetched.
 */
export async function loadLanguage(code: string): Promise<string> {
  const chosen = hasCatalogue(code) ? code : matchLanguage(code)
  // The host page fetches this one at the next start.
  if (readStored('locale') !== chosen)
    writeStored('locale', chosen)
  choose(chosen)
  currentLanguage = isScarcelyTranslated(chosen) ? 'en-US' : chosen
  const { default: catalogue } = await loadedAhead(chosen, () => loadCatalogue(chosen)).catch((error) => {
    if (chosen === 'en-US')
      throw error
    console.warn('The texts in this language can\'t be loaded:', error)
    currentLanguage = 'en-US'
    return loadCatalogue(currentLanguage)
  })
  Object.assign(i18n.ts, catalogue)
  markLoaded()
  return currentLanguage
}

/** Fills `i18n` with the sections that the first screen goes without. Every other page waits for them. */
export function loadFurtherTexts(): Promise<void> {
  return furtherTexts ??= fetchFurtherTexts().catch((error) => {
    furtherTexts = undefined
    throw error
  })
}

async function fetchFurtherTexts(): Promise<void> {
  const { default: texts } = await loadFurtherCatalogue(await chosenLanguage).catch(() => loadFurtherCatalogue('en-US'))
  Object.assign(i18n.ts, texts)
}
