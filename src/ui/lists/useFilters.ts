import type { MaybeRef, ShallowRef } from 'vue'
import { shallowRef, unref, watch } from 'vue'

/**
 * The filters of a list, which change only when one of them does. A template hands on what a ref holds, not the ref, and
 * often in a new record each time that it's drawn.
 */
export function useFilters<Params>(given: () => MaybeRef<Params>): Readonly<ShallowRef<Params>> {
  const filters = shallowRef(unref(given()))
  watch(() => JSON.stringify(unref(given())), () => filters.value = unref(given()))
  return filters
}
