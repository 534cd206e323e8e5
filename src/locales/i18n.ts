import type { TranslationCatalogue } from './translator'
import { loadedAhead } from '@/core/firstScreen/loadedAhead'
import { readStored, writeStored } from '@/core/storage'
import { hasCatalogue, isScarcelyTranslated, loadCatalogue, matchLanguage } from './catalogues'
import { Translator } from './translator'

/** The texts of the screens. Empty until `loadLanguage` has run: read them when something is drawn, not when a module loads. */
export const i18n = new Translator({} as TranslationCatalogue)

// eslint-disable-next-line import/no-mutable-exports -- whoever imports it sees the language in effect
export let currentLanguage = 'en-US'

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
