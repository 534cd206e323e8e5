/*
 * Translates the search texts; English shows for what is absent.
 */
import type { Translation } from './translator'

export default {
  _lang_: 'ياپونچە',
  search: 'ئىزدەش',
  searchByGoogle: 'ئىزدەش',
} satisfies Translation
