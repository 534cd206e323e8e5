import type { AllowedComponentProps, Component, MaybeRef, VNodeProps } from 'vue'
import { defineAsyncComponent, markRaw, proxyRefs, shallowRef, toRaw } from 'vue'
import { isAlike } from './isAlike'
import PopupLoadError from './PopupLoadError.vue'

export interface PopupRecord {
  id: number
  component: Component
  props: Record<string, unknown>
  events: Record<string, (...args: any[]) => unknown>
  /** how its code is loaded, while that is on its way */
  coming?: string
  /** who has asked for the same meanwhile, and waits for its end */
  alsoAsked: (() => void)[]
}

/** Everything that floats above the pages, oldest first. Every layout draws this list. */
export const popups = shallowRef<PopupRecord[]>([])

type Loader = () => Promise<{ default: Component }>

/** Popups that stand above `core/` and are opened from there: `src/app/popups.ts` lists them. */
export interface NamedPopups {}

let namedPopups: Partial<Record<string, Component | Loader>> = {}

export const namePopups = (popups: Record<string, Component | Loader>): void => void (namedPopups = popups)

type Source = Component | Loader | keyof NamedPopups
type ComponentOf<S> = S extends keyof NamedPopups ? ComponentOf<NamedPopups[S]> : S extends () => Promise<{ default: infer C }> ? C : S
type AllProps<S> = ComponentOf<S> extends new (...args: any) => { $props: infer P } ? P
  : ComponentOf<S> extends (props: infer P, ...args: any) => any ? P : never

/** What a popup is mounted with. A ref stands for its current value and updates the popup when it changes. */
export type PopupProps<S> = {
  [K in keyof AllProps<S> as K extends `on${Capitalize<string>}` | keyof VNodeProps | keyof AllowedComponentProps ? never : K]:
  MaybeRef<AllProps<S>[K]>
}

// A conditional type, because the parameters of handlers get no types from a mapped one.
export type PopupEvents<S> = S extends unknown ? EventsOf<AllProps<S>> : never

type EventsOf<P> = {
  [K in keyof P as K extends keyof VNodeProps ? never : K extends `on${infer Event}` ? Uncapitalize<Event> : never]?: P[K]
}

export interface PopupHandle {
  dispose: () => void
}

/** What comes and goes by itself, such as a tooltip or a ripple. */
const isPassing = ({ props, events }: PopupRecord) => 'showing' in props || 'end' in events

/** Whether one has been asked for and isn't there yet: what is typed by now is meant for it. */
export const isPopupComing = (): boolean => popups.value.some(popup => popup.coming && !isPassing(popup))

let lastId = 0

/**
 * Opens a component, what a loader gives, or a popup that has a name, above the pages. Whoever presses twice while the
 * code loads gets one popup, and the second caller hears of nothing but its end.
 * With the name of its closing event the popup goes away by itself; without it the opener disposes of it.
 */
export async function openPopup<S extends Source>(
  source: S,
  props: PopupProps<S>,
  events: PopupEvents<S> = {} as PopupEvents<S>,
  closingEvent?: keyof PopupEvents<S> & string,
): Promise<PopupHandle> {
  const component = typeof source === 'string' ? namedPopups[source]! : source as Component | Loader
  const popup: PopupRecord = { id: ++lastId, component, props: proxyRefs(props), events: { ...events }, alsoAsked: [] }
  // Later, so that a popup is never unmounted from within its own event.
  const dispose = () => {
    popup.coming = undefined
    setTimeout(() => {
      popups.value = popups.value.filter(other => other !== popup)
      popup.alsoAsked.splice(0).forEach(end => end())
    })
  }
  if (closingEvent)
    popup.events[closingEvent] = dispose
  // Whoever waits for the end of a popup that never showed goes on.
  const giveUp = () => {
    dispose()
    popup.events.closed?.()
  }
  if (typeof component === 'function') {
    // Each press makes its loader anew.
    popup.coming = String(component)
    const first = popups.value.find(other => other.coming === popup.coming && isSame(other, popup))
    if (first) {
      first.alsoAsked.push(giveUp)
      return { dispose }
    }
    popup.component = loadedComponent(component as Loader, popup, giveUp)
  }
  markRaw(popup.component)
  popups.value = [...popups.value, popup]
  return { dispose }
}

/** One that has been opened at an element is known by that: a menu's entries needn't be alike. */
function isSame({ props }: PopupRecord, other: PopupRecord): boolean {
  return props.src ? props.src === other.props.src : isAlike(toRaw(props), toRaw(other.props))
}

/** Resolves when the popup has closed, or couldn't be shown. `open` is handed the handler of its closing event. */
export function untilClosed(open: (closed: () => void) => Promise<PopupHandle>): Promise<void> {
  return new Promise((resolve) => {
    const popup = open(async () => {
      resolve()
      ;(await popup).dispose()
    })
  })
}

/** What a popup is placed at, from the target of the event that asked for it. */
export function elementOf(anchor: EventTarget | null | undefined): HTMLElement | null {
  return anchor instanceof HTMLElement ? anchor : null
}

let earlierPopups: Promise<unknown> = Promise.resolve()

/** Popups appear in the order in which they were opened: the later one lies on top and has the focus. */
async function loadInTurn(load: Loader) {
  const before = earlierPopups
  const code = load()
  // One whose code is stuck holds up the others for a moment only.
  const patience = new Promise(resolve => setTimeout(resolve, 1000))
  earlierPopups = Promise.race([patience, Promise.allSettled([before, code])])
  const component = await code
  await before
  return component
}

function loadedComponent(load: Loader, popup: PopupRecord, giveUp: () => void): Component {
  async function loader() {
    const code = await loadInTurn(load)
    popup.coming = undefined
    return code
  }

  return defineAsyncComponent({
    loader,
    onError(error, retry, _fail, attempts) {
      if (attempts < 2)
        return retry()
      console.error('A popup could not be loaded:', error)
      giveUp()
      // Nobody misses these.
      if (!isPassing(popup) && !popups.value.some(({ component }) => component === PopupLoadError))
        openPopup(PopupLoadError, {}, {}, 'closed')
    },
  })
}

const bands = { low: 1_000_000, middle: 2_000_000, high: 3_000_000 }

export type PopupBand = keyof typeof bands

/** The next stacking order of a band: whoever claims later stands above. */
export function claimZIndex(band: PopupBand = 'low'): number {
  return bands[band] += 100
}
