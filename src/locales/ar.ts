/*
 * Arabic catalogue holding just the language's own name, checked against Translation.
 */
import type { Translation } from './translator'

export default {
  _lang_: 'العربية',
} satisfies Translation
