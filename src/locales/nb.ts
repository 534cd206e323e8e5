/*
 * Gives Norwegian Bokmål its own name and leaves the rest to English.
 */
import type { Translation } from './translator'

export default {
  _lang_: 'Norsk Bokmål',
} satisfies Translation
