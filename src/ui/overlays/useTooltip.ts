import type { ComponentPublicInstance, Ref } from 'vue'
import { onUnmounted, ref, watch } from 'vue'
import { watchPointer } from '@/core/input/pointerWatch'

type MaybeElement = HTMLElement | ComponentPublicInstance | null | undefined

/**
 * Calls back once the pointer has rested on an element (or a finger on it) for the delay.
 * The callback opens what it likes with the given flag as its `showing`; it turns false when the popup has to go.
 */
export function useTooltip(target: Readonly<Ref<MaybeElement>>, show: (showing: Ref<boolean>, element: HTMLElement) => void, delay = 300): void {
  let showing: Ref<boolean> | undefined
  let timer: number | undefined

  const hide = () => {
    if (showing)
      showing.value = false
    showing = undefined
  }
  const leave = () => {
    clearTimeout(timer)
    hide()
  }

  watch(target, (current, _, onCleanup) => {
    const element: HTMLElement | null | undefined = current && '$el' in current ? current.$el : current
    if (!element)
      return
    const enter = () => {
      clearTimeout(timer)
      timer = window.setTimeout(() => {
        hide()
        if (element.isConnected)
          show(showing = ref(true), element)
      }, delay)
    }
    const stop = watchPointer(element, { enter, leave, click: hide })
    onCleanup(() => {
      stop()
      leave()
    })
  }, { immediate: true, flush: 'post' })

  onUnmounted(leave)
}
