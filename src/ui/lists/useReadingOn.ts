import type { Ref } from 'vue'
import { nextTick, watch } from 'vue'

/** Whoever comes with the keyboard to where a list goes on waits there, and reads on at the first entry that comes. */
export function useReadingOn(list: Readonly<Ref<HTMLElement | null>>, isLoading: () => boolean): void {
  const stops = () => [...list.value?.querySelectorAll<HTMLElement>('a[href], button, [tabindex]') ?? []]

  watch(isLoading, async () => {
    const focused = document.activeElement!
    if (!focused.matches('.more :focus-visible') || !list.value?.contains(focused))
      return
    const known = new Set(stops())
    await nextTick()
    const next = stops().filter(stop => !known.has(stop))
    ;(next.find(stop => !stop.closest('.more')) ?? next[0])?.focus()
  })
}
