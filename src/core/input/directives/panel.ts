import type { ObjectDirective } from 'vue'
import { paintPanel } from './surfaces'

/** A panel that stands out from the one it lies on. */
export const vPanel: ObjectDirective<HTMLElement> = { mounted: paintPanel }
