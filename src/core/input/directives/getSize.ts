import type { ObjectDirective } from 'vue'
import { onResize } from '../elementObservers'

type Receiver = (width: number, height: number) => void

const stops = new WeakMap<HTMLElement, () => void>()

/** Reports the element's inner size on every change, and 0 by 0 at the end. @public */
export const vGetSize: ObjectDirective<HTMLElement, Receiver> = {
  mounted(element, { value }) {
    stops.set(element, onResize(element, (width, height) => {
      // A hidden element reports again once it is seen.
      if (height > 0)
        value(width, height)
    }))
  },
  unmounted(element, { value }) {
    stops.get(element)?.()
    value(0, 0)
  },
}
