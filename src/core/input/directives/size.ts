import type { ObjectDirective } from 'vue'
import { onResize } from '../elementObservers'

export interface SizeSteps {
  /** px widths up to which the element has the class `max-width_<n>px` */
  max?: readonly number[]
  /** px widths from which on it has the class `min-width_<n>px` */
  min?: readonly number[]
}

interface State {
  steps: SizeSteps
  width: number
  stop: () => void
}

const states = new WeakMap<HTMLElement, State>()

/** Classes that follow the element's own width. */
export const vSize: ObjectDirective<HTMLElement, SizeSteps> = {
  mounted(element, { value }) {
    const state: State = {
      steps: value,
      width: 0,
      stop: onResize(element, (width) => {
        // A hidden element has no width and keeps its classes.
        if (width === 0 || width === state.width)
          return
        state.width = width
        setClasses(element, state)
      }),
    }
    states.set(element, state)
  },
  updated(element, { value }) {
    const state = states.get(element)!
    state.steps = value
    // Vue writes the whole class attribute when a bound class changes.
    if (state.width > 0)
      setClasses(element, state)
  },
  unmounted(element) {
    states.get(element)?.stop()
  },
}

function setClasses({ classList }: HTMLElement, { steps, width }: State): void {
  steps.max?.forEach(step => classList.toggle(`max-width_${step}px`, width <= step))
  steps.min?.forEach(step => classList.toggle(`min-width_${step}px`, width >= step))
}
