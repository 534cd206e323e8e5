/*
 * Gives Czech its own name and leaves all other texts to English.
 */
import type { Translation } from './translator'

export default {
  _lang_: 'Čeština',
} satisfies Translation
