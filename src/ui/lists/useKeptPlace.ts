import type { Ref } from 'vue'
import type { ItemOf, PagedEndpoint, PaginationOptions } from './pagination'
import { inject, onMounted, onUnmounted, unref } from 'vue'
import { keepWithPlace, takeKeptItems } from '@/core/router/keptPlaces'
import { mainRouter, shownPlace } from '@/core/router/mainRouter'
import { useRouter } from '@/core/router/useRouter'
import { pageRouteKey } from '../surroundings'
import { itemKey } from './pagination'

/** Of long lists only what stands around the reader is kept: the server has the rest. */
const above = 100
const below = 20

/**
 * Whoever reads further down in a list finds it so after a reload, or when the phone has dropped the page meanwhile.
 * Gives what it showed then, if it did.
 */
export function useKeptPlace<E extends PagedEndpoint>(options: PaginationOptions<E>, root: Readonly<Ref<HTMLElement | null>>, items: () => readonly ItemOf<E>[]): readonly ItemOf<E>[] | undefined {
  // Columns and page windows begin at their top, as do lists that the server gives no place in.
  const isInPage = inject(pageRouteKey, undefined) && useRouter() === mainRouter
  if (!isInPage || options.reversed || options.offsetMode || options.noPaging)
    return
  const name = JSON.stringify([options.endpoint, unref(options.params)])
  onUnmounted(keepWithPlace({
    name,
    itemsAround(row) {
      if (!root.value?.contains(row))
        return
      const index = items().findIndex(item => itemKey(item) === (row as HTMLElement).dataset.row)
      return index < 0 ? undefined : items().slice(Math.max(0, index - above), index + below)
    },
  }))

  const { key, restore } = shownPlace()
  const kept = takeKeptItems(key, name) as readonly ItemOf<E>[] | undefined
  if (kept)
    onMounted(restore)
  return kept
}
