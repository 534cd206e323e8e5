import type { Ref } from 'vue'
import type { Origin } from '@/core/input/openModals'
import { watch } from 'vue'
import { isLetter, isTyping, takesText } from '@/core/input/hotkeys'
import { rememberFocus, stopsIn, takeFocus } from '@/core/input/keepFocus'
import { openModals } from '@/core/input/openModals'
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

  let modal: typeof openModals[number]

  watch(isShown, (shown, _, onCleanup) => {
    if (!shown)
      return
    modal = { content, ...presentPlace() }
    openModals.push(modal)
    const onKeydown = (event: KeyboardEvent) => {
      if (openModals.at(-1) !== modal || event.defaultPrevented)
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
    if (!element || !shown)
      return
    if (!isFocusWithin(element))
      takeFocus(element, { preventScroll: true })
    if (modal.field && element.matches('[role="dialog"]'))
      onCleanup(letWrite(modal.field, element))
  }, { flush: 'post' })
}

/** Where people are before something lies over it. When that is in a modal, such as a menu, it may go first: then where that was opened. */
export function presentPlace(): Origin {
  const focused = document.activeElement as HTMLElement
  const owner = openModals.find(({ content }) => content.value?.contains(focused))
  const giveFocusBack = rememberFocus()
  return {
    giveFocusBack: () => owner && !openModals.includes(owner) ? owner.giveFocusBack() : giveFocusBack(),
    field: takesText(focused) ? focused : owner?.field,
  }
}

/** People see by then what has come over their field. */
const pause = 1000

/**
 * A dialog may come by itself while people write: they finish that before it gets the focus. Later, too, letters go
 * where they were writing: a dialog has no use for them, and whoever writes on hasn't looked yet.
 */
function letWrite(field: HTMLElement, dialog: HTMLElement): () => void {
  let timer: number | undefined
  function wait() {
    clearTimeout(timer)
    timer = window.setTimeout(() => {
      if (openModals.at(-1)?.content.value === dialog && !isFocusWithin(dialog))
        dialog.focus({ preventScroll: true })
    }, pause)
  }
  function onKeydown(event: KeyboardEvent) {
    // A blank may be meant for a button.
    if (isLetter(event) && isFocusWithin(dialog) && !isTyping() && (event.key !== ' ' || document.activeElement === dialog))
      field.focus({ preventScroll: true })
    wait()
  }
  wait()
  document.addEventListener('keydown', onKeydown, true)
  // The keys of an input method are heard of by what they write.
  document.addEventListener('input', wait, true)
  return () => {
    clearTimeout(timer)
    document.removeEventListener('keydown', onKeydown, true)
    document.removeEventListener('input', wait, true)
  }
}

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
