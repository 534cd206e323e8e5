import { deviceKind } from './deviceKind'

/** Whoever has touched nothing for so long may be elsewhere. */
const patience = 5 * 60 * 1000

/** A phone shows one window at a time, and may say that it has the focus only once it's touched. */
const isInFront = (): boolean => document.hasFocus() || (deviceKind !== 'desktop' && document.visibilityState === 'visible')

const storedKey = 'lastUse'
let lastUse = firstUse()
window.addEventListener('pagehide', () => sessionStorage.setItem(storedKey, String(lastUse)))

/** Opening the page is a use of it, unless it's behind others. It can also reload when nobody is there. */
function firstUse(): number {
  const earlier = sessionStorage.getItem(storedKey)
  const [navigation] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (earlier && (!navigation || navigation.type === 'reload'))
    return Number(earlier)
  return isInFront() ? Date.now() : 0
}

const waiting = new Set<() => void>()

/** Whether somebody can be thought to look at the window. */
export const isAttended = (): boolean => isInFront() && Date.now() - lastUse < patience

export const isUsedSince = (time: number): boolean => lastUse >= time

/** Calls back as soon as somebody looks at the window; gives the function that calls it off. */
export function whenAttended(callback: () => void): () => void {
  if (isAttended())
    callback()
  else
    waiting.add(callback)
  return () => void waiting.delete(callback)
}

function noteUse(): void {
  // The pointer also passes over windows on its way to another.
  if (!isInFront())
    return
  lastUse = Date.now()
  if (!waiting.size)
    return
  const callbacks = [...waiting]
  waiting.clear()
  callbacks.forEach(callback => callback())
}
for (const event of ['keydown', 'pointerdown', 'pointermove', 'wheel'])
  window.addEventListener(event, noteUse, { passive: true, capture: true })
// That of the window alone: elements get it from the client, too.
window.addEventListener('focus', noteUse)
document.addEventListener('visibilitychange', noteUse)
