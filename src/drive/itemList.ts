import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { ref, shallowRef } from 'vue'

export const pageSize = 30

/** The files or the folders in a folder, as far as they have been listed. A page comes with one item too many if there are more. */
export function itemList<T extends DriveFile | DriveFolder>() {
  const items = shallowRef<T[]>([])
  const hasMore = ref(false)

  const has = (id: string) => items.value.some(item => item.id === id)

  function clear() {
    items.value = []
    hasMore.value = false
  }

  function addPage(page: T[]) {
    hasMore.value = page.length > pageSize
    // What came by the stream meanwhile is there already.
    const added = new Map(page.slice(0, pageSize).map(item => [item.id, item]))
    const updated = items.value.map(item => added.get(item.id) ?? item)
    items.value = [...updated, ...[...added.values()].filter(({ id }) => !has(id))]
  }

  /** Leaves older pages as they are. */
  function renewFirstPage(page: T[]) {
    const first = page.slice(0, pageSize)
    const end = page.length > pageSize ? items.value.findIndex(({ id }) => id === first.at(-1)?.id) : -1
    if (end < 0)
      hasMore.value = page.length > pageSize
    const older = end < 0 ? [] : items.value.slice(end + 1)
    items.value = [...first, ...older.filter(({ id }) => !first.some(item => item.id === id))]
  }

  /** Shows a record in its place, or as the newest. */
  function put(item: T) {
    items.value = has(item.id)
      ? items.value.map(shown => shown.id === item.id ? item : shown)
      : [item, ...items.value]
  }

  function remove(id: string) {
    items.value = items.value.filter(item => item.id !== id)
  }

  return { items, hasMore, clear, addPage, renewFirstPage, put, remove }
}

export type ItemList<T extends DriveFile | DriveFolder> = ReturnType<typeof itemList<T>>
