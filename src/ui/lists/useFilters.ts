import type { MaybeRef, ShallowRef } from 'vue'
import { shallowRef, unref, watch } from 'vue'
import { useRuns } from '@/core/useRuns'
import { whenIdle } from '@/core/whenIdle'

/**
 * The filters of a list, which change only when one of them does. A template hands on what a ref holds, not the ref, and
 * often in a new record each time that it's drawn.
 */
export function useFilters<Params>(given: () => MaybeRef<Params>): Readonly<ShallowRef<Params>> {
  const filters = shallowRef(unref(given()))
  const changes = useRuns()
  watch(() => JSON.stringify(unref(given())), async () => {
    const isLate = changes.begin()
    // Whoever types sees each letter first, and then the list for it.
    await whenIdle()
    if (!isLate())
      filters.value = unref(given())
  })
  return filters
}
