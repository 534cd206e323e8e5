import type { Component, ComponentInternalInstance, InjectionKey } from 'vue'
import { getCurrentInstance, inject, onScopeDispose, provide } from 'vue'
import { titleAround } from '../router/pageMetadata'

/** Something that people have begun, and would have to begin again: a form's changes, a file on its way, a broadcast. */
export interface Work {
  isUnsaved: () => boolean
  /** what people know it by, where no page around it has a title */
  name?: () => string | undefined
  /** Keeps it on this device, and tells whether it will be there again after a reload. */
  keep?: () => boolean
  /** People have agreed to lose it. */
  discard?: () => void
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

/** Who answers for what is typed in the fields within: a dialog, for as long as it's open, or a component by itself. */
interface FieldOwner {
  component: ComponentInternalInstance
  asksForFields: boolean
}

const fieldOwnerKey: InjectionKey<FieldOwner | null> = Symbol('fieldOwner')

/** For a form, which knows itself what isn't saved, and for fields in which nobody would miss anything, such as a search. */
export function ownFields(): void {
  provide(fieldOwnerKey, { component: getCurrentInstance()!, asksForFields: false })
}

/** For a page: whatever stands around it has nothing to do with its fields. */
export const freeFields = (): void => provide(fieldOwnerKey, null)

/** For a dialog. It may stand in the form that it shows, or in another dialog: that answers for both. */
export function useFieldsOfDialog(): FieldOwner {
  const owner = inject(fieldOwnerKey, null) ?? { component: getCurrentInstance()!, asksForFields: true }
  provide(fieldOwnerKey, owner)
  return owner
}

/** For a field: a text that is typed in a dialog is unsaved until the dialog has done its work. */
export function useTypedText(work: Work): void {
  const owner = inject(fieldOwnerKey, null)
  if (owner?.asksForFields)
    useUnsaved({ ...work, isUnsaved: () => owner.asksForFields && work.isUnsaved() })
}

/** A part of the page: a component with all that is in it, or all of a kind. */
type Part = ComponentInternalInstance | Component

function around(holder: ComponentInternalInstance | null): ComponentInternalInstance[] {
  return holder ? [holder, ...around(holder.parent)] : []
}

function unsavedIn(part?: Part): Work[] {
  return [...works]
    .filter(([work, holder]) => work.isUnsaved() && (!part || around(holder).some(component => component === part || component.type === part)))
    .map(([work]) => work)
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
