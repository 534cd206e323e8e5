import type { Ref } from 'vue'
import { onMounted, onUnmounted } from 'vue'
import { isStrayLetter, isTyping } from '@/core/input/hotkeys'
import { isUnderModal } from '@/core/input/openModals'
import { usePageShown } from '@/core/router/pageMetadata'

/** The window or dialog around something; nothing for what stands on the page itself. */
const windowAround = (target: EventTarget | null) => target instanceof Element ? target.closest('[role=dialog], .modal') : null

/**
 * Gives the listener for keys that are pressed in a conversation; those pressed beside it, on the same page or in the
 * same window, come by way of the document. `take` tells whether it had a use for one.
 * Letters are for the message wherever people have pressed before: `write` gives its field the focus.
 */
export function useChatKeys(conversation: Readonly<Ref<HTMLElement | null>>, take: (event: KeyboardEvent) => boolean, write: () => void): (event: KeyboardEvent) => void {
  const isShown = usePageShown()
  const isMeant = ({ target }: KeyboardEvent) =>
    isShown.value && !!conversation.value && windowAround(target) === windowAround(conversation.value)

  function onKeydown(event: KeyboardEvent): void {
    if (!isMeant(event) || !take(event))
      return
    event.preventDefault()
    // It closes no window around the conversation.
    event.stopPropagation()
  }

  /** Before the page's own keys hear of it. What contains the conversation has the focus when nothing else has it. */
  function onLetter(event: KeyboardEvent): void {
    const target = event.target as Element
    const place = conversation.value!
    if (!isStrayLetter(event) || !isMeant(event) || isUnderModal(place) || !(place.contains(target) || target.contains(place)))
      return
    write()
    // The field may not be there yet.
    if (!isTyping())
      event.stopPropagation()
  }

  onMounted(() => {
    document.addEventListener('keydown', onKeydown)
    document.addEventListener('keydown', onLetter, true)
  })
  onUnmounted(() => {
    document.removeEventListener('keydown', onKeydown)
    document.removeEventListener('keydown', onLetter, true)
  })
  return onKeydown
}
