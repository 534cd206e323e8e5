import type { Ref } from 'vue'
import { watch } from 'vue'
import { fieldInUse, isDrawn, rememberFocus } from '@/core/input/keepFocus'
import { layOverPage } from '@/core/router/layers'

interface OpenModal {
  content: Readonly<Ref<HTMLElement | null>>
  giveFocusBack: () => void
}

// The keys concern the modal on top, not those under it.
const openModals: OpenModal[] = []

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
    const modal: OpenModal = { content, giveFocusBack: wayBack() }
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
      if (isFocusWithin(content.value) || document.activeElement === document.body)
        modal.giveFocusBack()
    })
  }, { immediate: true })

  watch([content, isShown], ([element, shown], _, onCleanup) => {
    if (!element || !shown || isFocusWithin(element))
      return
    const field = fieldInUse()
    if (field)
      onCleanup(takeOver(element, field))
    else
      element.focus({ preventScroll: true })
  }, { flush: 'post' })
}

/** What has the focus may have gone before the modal does, with another one (the entry of a menu): then to where that was opened. */
export function wayBack(): () => void {
  const owner = openModals.find(({ content }) => isFocusWithin(content.value))
  const giveBack = rememberFocus()
  return () => owner && !openModals.includes(owner) ? owner.giveFocusBack() : giveBack()
}

/** People see by then what has come over their field. */
const pause = 1000

/**
 * One that comes by itself lets people finish what they are writing, and none of their letters presses anything in it:
 * whoever writes on after a pause does so where they were.
 */
function takeOver(modal: HTMLElement, field: HTMLElement): () => void {
  let timer: number | undefined
  function wait() {
    clearTimeout(timer)
    timer = window.setTimeout(() => {
      if (openModals.at(-1)?.content.value === modal && !isFocusWithin(modal))
        modal.focus({ preventScroll: true })
    }, pause)
  }
  function onKeydown({ key, ctrlKey, metaKey }: KeyboardEvent) {
    if (document.activeElement === modal && key.length === 1 && !ctrlKey && !metaKey)
      field.focus({ preventScroll: true })
    wait()
  }
  wait()
  document.addEventListener('keydown', onKeydown, true)
  return () => {
    clearTimeout(timer)
    document.removeEventListener('keydown', onKeydown, true)
  }
}

function isFocusWithin(element: HTMLElement | null): boolean {
  return !!element?.contains(document.activeElement)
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
