import type { Ref } from 'vue'
import { computed, ref, watch } from 'vue'
import { onSight } from './elementObservers'

const isTabShown = ref(!document.hidden)
document.addEventListener('visibilitychange', () => isTabShown.value = !document.hidden)

/** Whether anybody can see a component's element: not while it's scrolled away, in the page cache or in another tab. */
export function useInSight(target: Readonly<Ref<Element | null>>): Readonly<Ref<boolean>> {
  const isInView = ref(false)
  watch(target, (element, _, onCleanup) => {
    if (element)
      onCleanup(onSight(element, isSeen => isInView.value = isSeen))
  }, { immediate: true, flush: 'post' })
  return computed(() => isInView.value && isTabShown.value)
}
