import type { PagedList } from './pagination'
import { onBeforeUnmount } from 'vue'
import { appStream } from '@/core/stream/appStream'

/** A list with live items asks for those that it could not hear of, as soon as the stream is (back) there. */
export function useCatchUp(list: () => Pick<PagedList, 'catchUp'> | null | undefined): void {
  const catchUp = () => void list()?.catchUp()
  appStream.on('_connected_', catchUp)
  onBeforeUnmount(() => void appStream.off('_connected_', catchUp))
}
