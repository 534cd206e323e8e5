import type { Ref } from 'vue'
import { watch } from 'vue'
import { onResize } from './elementObservers'

/** Reports the inner size of a component's element, first before it is painted. */
export function useResize(target: Readonly<Ref<Element | null>>, callback: (width: number, height: number) => void): void {
  watch(target, (element, _, onCleanup) => {
    if (element)
      onCleanup(onResize(element, callback))
  }, { immediate: true, flush: 'post' })
}
