import type { Component, ComponentInternalInstance } from 'vue'
import { getCurrentInstance, onScopeDispose } from 'vue'
import { titleAround } from './router/pageMetadata'

/** Something that people have begun, and would have to begin again: a typed text, a file on its way, a broadcast. */
interface Work {
  isUnsaved: () => boolean
  /** what people know it by, where no page around it has a title */
  name?: () => string | undefined
  /** Hears of the texts that the server or this device has taken. */
  settle?: (taken: ReadonlySet<string>) => void
}

/** All of this window, each with the component that it goes with. */
const works = new Map<Work, ComponentInternalInstance | null>()

/** Until the function that it gives is called, the page isn't thrown away without a question. */
export function holdWork(work: Work, holder: ComponentInternalInstance | null = null): () => void {
  works.set(work, holder)
  return () => void works.delete(work)
}

/** For a component, while it is set up: the work goes with it. */
export function useUnsaved(work: Work): void {
  onScopeDispose(holdWork(work, getCurrentInstance()))
}

const keepers = new WeakSet<ComponentInternalInstance>()

/** For a component that keeps what is typed in the fields within it: nothing of that is lost with them. */
export function keepsFields(): void {
  keepers.add(getCurrentInstance()!)
}

/**
 * Whoever sends a text to the server, or stores it, has saved it: its field needs no word from its page.
 * A text may also go in pieces, such as a list of words.
 */
export function tellTaken(record: unknown): void {
  const unsettled = [...works.keys()].filter(work => work.settle && work.isUnsaved())
  if (!unsettled.length)
    return
  const taken = new Set<string>()
  JSON.stringify(record, (_key, value) => {
    if (typeof value !== 'object')
      taken.add(String(value).trim())
    return value
  })
  unsettled.forEach(work => work.settle!(taken))
}

/** A component, or all of a kind. */
type Place = ComponentInternalInstance | Component

function around(holder: ComponentInternalInstance | null): ComponentInternalInstance[] {
  return holder ? [holder, ...around(holder.parent)] : []
}

function unsavedIn(place?: Place): [Work, ComponentInternalInstance | null][] {
  return [...works].filter(([work, holder]) => {
    if (!work.isUnsaved())
      return false
    const components = around(holder)
    return !components.slice(1).some(component => keepers.has(component))
      && (!place || components.some(component => component === place || component.type === place))
  })
}

/** Whether anything would be lost with the page, or with a part of it. */
export const hasUnsaved = (place?: Place): boolean => unsavedIn(place).length > 0

/** What people know the work by that would be lost. */
export function namesOfUnsaved(place?: Place): string[] {
  return [...new Set(unsavedIn(place).map(([work, holder]) => titleAround(holder) ?? work.name?.()))].filter(name => !!name) as string[]
}

/** People have agreed to lose it, and aren't asked again. */
export const forgetUnsaved = (): void => works.clear()

window.addEventListener('beforeunload', (event) => {
  if (hasUnsaved())
    event.preventDefault()
})
