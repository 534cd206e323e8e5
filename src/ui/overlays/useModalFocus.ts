import type { Ref } from 'vue'
import { watch } from 'vue'
import { layOverPage } from '@/core/router/layers'

interface OpenModal {
  content: Readonly<Ref<HTMLElement | null>>
  /** where the focus goes back to: the first of these that is still there */
  origins: Element[]
}

// The keys concern the modal on top, not those under it.
const openModals: OpenModal[] = []

/** Contents that still stand there while they fade: the focus would be lost with them. */
const closed = new WeakSet<Element>()

const focusable = 'a[href], button, input, select, textarea, [tabindex]'

/** While the modal is shown, the focus is in it, Tab goes round, and Back means it as Escape does; then the focus returns to where it was. */
export function useModalFocus(content: Readonly<Ref<HTMLElement | null>>, isShown: () => boolean, onEscape: () => void, { onBack = onEscape, takesBack = isShown }: {
  /** gives `false` when it stays for now */
  onBack?: () => boolean | void
  /** whether Back means it at all */
  takesBack?: () => boolean
} = {}): void {
  watch(takesBack, (takes, _, onCleanup) => {
    if (takes)
      onCleanup(layOverPage(onBack))
  }, { immediate: true })

  watch(isShown, (shown, _, onCleanup) => {
    if (!shown)
      return
    const modal: OpenModal = { content, origins: currentOrigins() }
    openModals.push(modal)
    const onKeydown = (event: KeyboardEvent) => {
      if (openModals.at(-1) !== modal || event.defaultPrevented || event.isComposing)
        return
      if (event.code === 'Escape') {
        // When the next listener runs, the modal below may be the one on top.
        event.preventDefault()
        onEscape()
      }
      else if (event.code === 'Tab') {
        goRound(content.value, event)
      }
    }
    document.addEventListener('keydown', onKeydown)
    onCleanup(() => {
      document.removeEventListener('keydown', onKeydown)
      openModals.splice(openModals.indexOf(modal), 1)
      if (content.value)
        closed.add(content.value)
      if (isFocusWithin(content.value) || document.activeElement === document.body)
        focusFirst(modal.origins)
    })
  }, { immediate: true })

  watch([content, isShown], ([element, shown]) => {
    if (!element || !shown)
      return
    closed.delete(element)
    if (!isFocusWithin(element))
      element.focus({ preventScroll: true })
  }, { flush: 'post' })
}

/** What has the focus may go away before the modal does (the entry of a closing menu): then what opened that. */
function currentOrigins(): Element[] {
  const active = document.activeElement
  if (!active)
    return []
  const owner = openModals.find(({ content }) => content.value?.contains(active))
  return [active, ...owner?.origins ?? []]
}

function isFocusWithin(element: HTMLElement | null): boolean {
  return !!element?.contains(document.activeElement)
}

function isDrawn(element: Element): boolean {
  return element.getClientRects().length > 0
}

function isClosing(element: Element | null): boolean {
  return !!element && (closed.has(element) || isClosing(element.parentElement))
}

function focusFirst(elements: Element[]) {
  const element = elements.find(element => isDrawn(element) && !isClosing(element))
  if (element instanceof HTMLElement || element instanceof SVGElement)
    element.focus({ preventScroll: true })
}

function goRound(content: HTMLElement | null, event: KeyboardEvent) {
  const stops = [...content?.querySelectorAll<HTMLElement>(focusable) ?? []]
    .filter(element => element.tabIndex >= 0 && !element.matches(':disabled') && isDrawn(element))
  const active = document.activeElement
  const [edge, target] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
  if (active !== edge && active !== content && isFocusWithin(content))
    return
  event.preventDefault()
  target?.focus()
}
