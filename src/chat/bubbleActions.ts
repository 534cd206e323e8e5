import type { InjectionKey } from 'vue'
import type { MessagingMessage } from '@/core/api/records/messaging'
import { inject, onScopeDispose, provide, shallowReactive } from 'vue'
import { vibrate } from '@/core/platform/haptics'

interface BubbleActions {
  /** ids of the messages whose action bar shows */
  shown: ReadonlySet<string>
  hide: () => void
  reply: (message: MessagingMessage) => void
  react: (messageId: string, emoji: string) => void
  remove: (messageId: string) => void
}

const key: InjectionKey<BubbleActions> = Symbol('bubbleActions')

export const useBubbleActions = () => inject(key)!

const longPress = 500
/** In milliseconds: a mouse on its way to another message isn't still for so long. */
const rest = 100

/**
 * For the list of all bubbles: which of them show what can be done, to the mouse, a long press or the keyboard.
 * Gives the listeners for the list; bubbles have none of their own.
 */
export function provideBubbleActions(actions: Pick<BubbleActions, 'reply' | 'react' | 'remove'>) {
  const shown = shallowReactive(new Set<string>())
  const ways: { hovered?: string, focused?: string, pressed?: string } = {}

  function show(way: keyof typeof ways, id: string | undefined): void {
    if (ways[way] === id)
      return
    ways[way] = id
    const wanted = Object.values(ways)
    shown.forEach(id => wanted.includes(id) || shown.delete(id))
    if (id)
      shown.add(id)
  }

  function hide(): void {
    show('hovered', undefined)
    show('focused', undefined)
    show('pressed', undefined)
  }

  let restTimer: ReturnType<typeof setTimeout> | undefined

  /** What comes up under a mouse that only passes would take the press that is meant for what lies there. */
  function hover({ pointerType, target }: PointerEvent): void {
    if (pointerType !== 'mouse')
      return
    clearTimeout(restTimer)
    const id = messageIdOf(target)
    if (id === ways.hovered)
      return
    // The keyboard may have brought the bar already.
    show('hovered', isInBar(target) ? id : undefined)
    restTimer = setTimeout(show, rest, 'hovered', id)
  }

  function leave(): void {
    clearTimeout(restTimer)
    show('hovered', undefined)
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  let isLongPress = false

  const endTouch = () => clearTimeout(timer)

  function hideElsewhere({ target }: TouchEvent): void {
    if (ways.pressed && messageIdOf(target) !== ways.pressed)
      hide()
  }
  document.addEventListener('touchstart', hideElsewhere, { passive: true })
  onScopeDispose(() => {
    leave()
    endTouch()
    document.removeEventListener('touchstart', hideElsewhere)
  })

  provide(key, { shown, hide, ...actions })

  return {
    pointerover: hover,
    pointermove: hover,
    pointerleave: leave,
    focusin({ target }: FocusEvent) {
      show('focused', (target as Element).matches(':focus-visible') ? messageIdOf(target) : undefined)
    },
    focusout({ relatedTarget }: FocusEvent) {
      if (relatedTarget && !messageIdOf(relatedTarget))
        show('focused', undefined)
    },
    contextmenu(event: MouseEvent) {
      if (messageIdOf(event.target))
        event.preventDefault()
    },
    touchstart({ target }: TouchEvent) {
      endTouch()
      isLongPress = false
      const id = messageIdOf(target)
      if (!id || isInBar(target))
        return
      timer = setTimeout(() => {
        isLongPress = true
        show('pressed', id)
        vibrate(50)
      }, longPress)
    },
    touchend({ target }: TouchEvent) {
      endTouch()
      if (!isLongPress && !isInBar(target))
        hide()
    },
    // Also when the finger begins to scroll: touches don't tell of that.
    pointercancel: endTouch,
  }
}

function messageIdOf(target: EventTarget | null): string | undefined {
  return target instanceof Element ? target.closest<HTMLElement>('[data-message-id]')?.dataset.messageId : undefined
}

/** A press on the bar itself belongs to its buttons. */
function isInBar(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('[role=toolbar]') !== null
}
