import type { ComponentPublicInstance, Ref } from 'vue'
import { watch } from 'vue'
import { RestPopup } from '@/core/input/HoverPopup'

type MaybeElement = HTMLElement | ComponentPublicInstance | null | undefined

/**
 * Calls back once the pointer has rested on an element (or a finger on it) for the delay.
 * The callback opens what it likes with the given flag as its `showing`; it turns false when the popup has to go.
 */
export function useTooltip(target: Readonly<Ref<MaybeElement>>, show: (showing: Ref<boolean>, element: HTMLElement) => void, delay = 300): void {
  watch(target, (current, _, onCleanup) => {
    const element: HTMLElement | null | undefined = current && '$el' in current ? current.$el : current
    if (!element)
      return
    const popup = new RestPopup(element, delay, show)
    onCleanup(() => popup.detach())
  }, { immediate: true, flush: 'post' })
}
