import type { ObjectDirective } from 'vue'
import { paintBorder } from './surfaces'

/** A border that is seen only where the element has the colour of what is behind it. */
export const vAdaptiveBorder: ObjectDirective<HTMLElement> = { mounted: paintBorder }
