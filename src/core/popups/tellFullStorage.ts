import { i18n } from '@/locales/i18n'
import { throttle } from '../throttle'
import { showToast } from './dialogs'

/** Each key press may try it again. */
export const tellFullStorage = throttle(60_000, () => showToast(i18n.ts.storageFull))
