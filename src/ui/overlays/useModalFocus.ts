import type { Ref } from 'vue'
import type { OpenModal, Origin } from '@/core/input/openModals'
import { watch } from 'vue'
import { isStrayLetter, isTyping, takesText } from '@/core/input/hotkeys'
import { isComposing } from '@/core/input/inputMethods'
import { isWritingIn, rememberFocus, stopsIn, takeFocus } from '@/core/input/keepFocus'
import { isUnderModal, openModals } from '@/core/input/openModals'
import { layOverPage } from '@/core/router/layers'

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
    const modal: OpenModal = { content, onEscape, ...presentPlace() }
    openModals.push(modal)
    onCleanup(() => {
      openModals.splice(openModals.indexOf(modal), 1)
      if (isFocusWithin(content.value) || document.activeElement === document.body)
        modal.giveFocusBack()
    })
  }, { immediate: true })

  watch([content, isShown], ([element, shown]) => {
    if (!element || !shown)
      return
    if (!isFocusWithin(element))
      takeFocus(element, { preventScroll: true })
    waitForPause()
  }, { flush: 'post' })
}

const startOf = ({ start, content }: OpenModal) => start ?? content.value

/** Where people are before something lies over it. When that is in a modal, such as a menu, it may go first: then where that was opened. */
export function presentPlace(): Origin {
  const focused = document.activeElement as HTMLElement
  const owner = openModals.find(({ content }) => content.value?.contains(focused))
  const giveFocusBack = rememberFocus()
  return {
    giveFocusBack() {
      const below = openModals.at(-1)
      if (owner && !openModals.includes(owner))
        owner.giveFocusBack()
      // They were still writing under another dialog.
      else if (below?.field === focused)
        startOf(below)?.focus({ preventScroll: true })
      else
        giveFocusBack()
    },
    field: takesText(focused) ? focused : owner?.field,
  }
}

function onKeydown(event: KeyboardEvent): void {
  const top = openModals.at(-1)
  if (!top || event.defaultPrevented)
    return
  if (event.key === 'Escape') {
    event.preventDefault()
    top.onEscape()
  }
  else if (event.key === 'Tab') {
    goRound(top.content.value, event)
  }
}

/** People see by then what has come over their field. */
const pause = 1000
let timer: number | undefined

/** What comes by itself lets people finish what they write before it gets the focus. */
function waitForPause(): void {
  clearTimeout(timer)
  timer = window.setTimeout(() => {
    // People may be choosing among its letters.
    if (isComposing())
      return waitForPause()
    const top = openModals.at(-1)
    if (top && isUnderModal(document.activeElement!))
      startOf(top)?.focus({ preventScroll: true })
  }, pause)
}

/**
 * Under a dialog nothing is sent or closed. Letters that are typed in it go where people were writing, since a button has
 * no use for them; so does a blank, unless they have done something else since.
 */
function letWrite(event: KeyboardEvent): void {
  const { field, content } = openModals.at(-1) ?? {}
  const dialog = content?.value
  if (!field || !dialog?.matches('[role="dialog"]'))
    return
  if (event.target !== field) {
    if (isStrayLetter(event) || (event.key === ' ' && !isTyping() && isWritingIn(field)))
      field.focus({ preventScroll: true })
  }
  else if (event.key === 'Enter') {
    event.stopPropagation()
    // It may only break the line.
    if (!field.matches('textarea'))
      event.preventDefault()
  }
  else if (event.key === 'Escape') {
    event.stopPropagation()
    dialog.dispatchEvent(new KeyboardEvent('keydown', event))
  }
}

document.addEventListener('keydown', onKeydown)
document.addEventListener('keydown', letWrite, true)
document.addEventListener('input', waitForPause)

function isFocusWithin(element: HTMLElement | null): boolean {
  return !!element?.contains(document.activeElement)
}

function goRound(content: HTMLElement | null, event: KeyboardEvent) {
  const stops = content ? stopsIn(content).filter(({ tabIndex }) => tabIndex >= 0) : []
  const active = document.activeElement
  const [edge, target] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
  if (active !== edge && active !== content && isFocusWithin(content))
    return
  event.preventDefault()
  target?.focus()
}
