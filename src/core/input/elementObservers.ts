// One observer for all elements: a page holds hundreds that want to know their size or whether they are seen.

type SizeCallback = (width: number, height: number) => void
type SightCallback = (isInView: boolean) => void

class Watchers<Callback> {
  private readonly callbacks = new Map<Element, Set<Callback>>()

  constructor(private readonly observer: Pick<ResizeObserver, 'observe' | 'unobserve'>) {}

  add(element: Element, callback: Callback): () => void {
    const callbacks = this.callbacks.get(element) ?? new Set()
    this.callbacks.set(element, callbacks.add(callback))
    // Observed anew, so that a later watcher hears the present state as well.
    if (callbacks.size > 1)
      this.observer.unobserve(element)
    this.observer.observe(element)
    return () => {
      callbacks.delete(callback)
      if (callbacks.size === 0 && this.callbacks.get(element) === callbacks) {
        this.callbacks.delete(element)
        this.observer.unobserve(element)
      }
    }
  }

  of(element: Element): Iterable<Callback> {
    return this.callbacks.get(element) ?? []
  }
}

const sizeWatchers: Watchers<SizeCallback> = new Watchers(new ResizeObserver((entries) => {
  // All reading before any writing: otherwise each element costs a layout of the page.
  const sizes = entries.map(({ target }) => ({ target, width: target.clientWidth, height: target.clientHeight }))
  for (const { target, width, height } of sizes) {
    for (const callback of sizeWatchers.of(target))
      callback(width, height)
  }
}))

const sightWatchers = watchersOfSight()
/** half a screen before it's seen, also in windows and columns that scroll by themselves */
const near = { rootMargin: '50%', scrollMargin: '50%' }
const nearWatchers = watchersOfSight(near)

function watchersOfSight(options?: IntersectionObserverInit): Watchers<SightCallback> {
  const watchers: Watchers<SightCallback> = new Watchers(new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) {
      for (const callback of watchers.of(target))
        callback(isIntersecting)
    }
  }, options))
  return watchers
}

/** Reports the inner size before the element is first painted and after each change. Returns the function that stops it. */
export function onResize(element: Element, callback: SizeCallback): () => void {
  return sizeWatchers.add(element, callback)
}

/** Tells whether the element is in view, at first and after each change. Returns the function that stops it. */
export function onSight(element: Element, callback: SightCallback): () => void {
  return sightWatchers.add(element, callback)
}

/** Calls back each time the element comes into view. Returns the function that stops it. */
export function onSeen(element: Element, callback: () => void): () => void {
  return onSight(element, isInView => isInView && callback())
}

/** Calls back once, as the element comes near the view: for what costs too much to be there for all that nobody looks at. */
export function whenNear(element: Element, callback: () => void): () => void {
  const stop = nearWatchers.add(element, (isNear) => {
    if (!isNear)
      return
    stop()
    callback()
  })
  return stop
}

/** Like `whenNear`, for elements by the hundred that all wait for the same. Those that leave the page are forgotten. */
export function onceNear(callback: (element: HTMLElement) => void): (element: HTMLElement) => void {
  const observer = new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) {
      if (isIntersecting) {
        observer.unobserve(target)
        callback(target as HTMLElement)
      }
    }
  }, near)
  return element => observer.observe(element)
}
