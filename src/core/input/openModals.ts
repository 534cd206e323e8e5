import type { Ref } from 'vue'

/** Where people were before something came over it. */
export interface Origin {
  giveFocusBack: () => void
  /** in which people could write */
  field?: HTMLElement
}

export interface OpenModal extends Origin {
  content: Readonly<Ref<HTMLElement | null>>
  /** what wants the focus in it */
  start?: HTMLElement
  onEscape: () => void
}

/** What lies over the page until people are done with it, such as a dialog, a picker or a menu. The last one is on top. */
export const openModals: OpenModal[] = []

/** Whether something lies between people and the element: then it gets neither the keys nor the focus. */
export function isUnderModal(element: Element): boolean {
  const top = openModals.at(-1)
  return !!top && !top.content.value?.contains(element)
}
