import type { Ref } from 'vue'
import { onMounted, onUnmounted } from 'vue'
import { usePageShown } from '@/core/router/pageMetadata'

/** The window or dialog around something; nothing for what stands on the page itself. */
const windowAround = (target: EventTarget | null) => target instanceof Element ? target.closest('[role=dialog], .modal') : null

/**
 * Gives the listener for keys that are pressed in a conversation; those pressed beside it, on the same page or in the
 * same window, come by way of the document. `take` tells whether it had a use for one.
 */
export function useChatKeys(conversation: Readonly<Ref<HTMLElement | null>>, take: (event: KeyboardEvent) => boolean): (event: KeyboardEvent) => void {
  const isShown = usePageShown()

  function onKeydown(event: KeyboardEvent): void {
    if (!isShown.value || !conversation.value || windowAround(event.target) !== windowAround(conversation.value) || !take(event))
      return
    event.preventDefault()
    // It closes no window around the conversation.
    event.stopPropagation()
  }

  onMounted(() => document.addEventListener('keydown', onKeydown))
  onUnmounted(() => document.removeEventListener('keydown', onKeydown))
  return onKeydown
}
