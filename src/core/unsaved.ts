import type { Component, ComponentInternalInstance } from 'vue'
import { getCurrentInstance, onScopeDispose } from 'vue'
import { titleAround } from './router/pageMetadata'

/** Something that people have begun, and would have to begin again: a typed text, a file on its way, a broadcast. */
export interface Work {
  isUnsaved: () => boolean
  /** what people know it by, where no page around it has a title */
  name?: () => string | undefined
  /** Keeps it on this device, and tells whether it will be there again after a reload. */
  keep?: () => boolean
  /** People have agreed to lose it. */
  discard?: () => void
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

const silenced = new WeakSet<ComponentInternalInstance>()

/** For a component that keeps what is typed in the fields within it, or where nobody would miss it. */
export function silenceFields(component = getCurrentInstance()!): void {
  silenced.add(component)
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

/** A part of the page: a component with all that is in it, or all of a kind. */
type Part = ComponentInternalInstance | Component

function around(holder: ComponentInternalInstance | null): ComponentInternalInstance[] {
  return holder ? [holder, ...around(holder.parent)] : []
}

function unsavedIn(part?: Part): Work[] {
  return [...works].filter(([work, holder]) => {
    if (!work.isUnsaved())
      return false
    const components = around(holder)
    return !components.slice(1).some(component => silenced.has(component))
      && (!part || components.some(component => component === part || component.type === part))
  }).map(([work]) => work)
}

/** Whether anything in the window, or in a part of it, isn't saved. */
export const hasUnsaved = (part?: Part): boolean => unsavedIn(part).length > 0

/** What would be lost if a part of the page went, or all of it: drafts are there again then. */
export function lostWith(part?: Part): Work[] {
  return part ? unsavedIn(part) : unsavedIn().filter(work => !work.keep?.() && work.isUnsaved())
}

/** What people know some work by. */
export function namesOf(lost: Work[]): string[] {
  const names = lost.map(work => titleAround(works.get(work) ?? null) ?? work.name?.() ?? '')
  return [...new Set(names)].filter(Boolean)
}

/** People have agreed to lose it, and aren't asked again. */
export function discardWork(lost: Work[]): void {
  for (const work of lost) {
    work.discard?.()
    works.delete(work)
  }
}

window.addEventListener('beforeunload', (event) => {
  if (lostWith().length)
    event.preventDefault()
})
