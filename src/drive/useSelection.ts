import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { onBeforeUnmount, shallowRef } from 'vue'
import { appStream } from '@/core/stream/appStream'

type Item = DriveFile | DriveFolder

/** What is chosen in the drive. Where only one item can be, choosing it again means that it is the one. */
export function useSelection(multiple: () => boolean, report: {
  changed: (items: Item[]) => void
  chosenAgain: (item: Item) => void
}) {
  const selection = shallowRef<Item[]>([])
  const isSelected = ({ id }: { id: string }) => selection.value.some(item => item.id === id)

  function select(items: Item[]) {
    selection.value = items
    report.changed(items)
  }

  const without = (id: string) => selection.value.filter(item => item.id !== id)

  function choose(item: Item) {
    if (!multiple() && isSelected(item))
      report.chosenAgain(item)
    else if (!multiple())
      select([item])
    else
      select(isSelected(item) ? without(item.id) : [...selection.value, item])
  }

  // A chosen item can still be renamed, described or deleted.
  const update = (updated: Item) => isSelected(updated) && select(selection.value.map(item => item.id === updated.id ? updated : item))
  const forget = (id: string) => isSelected({ id }) && select(without(id))
  const connection = appStream.useChannel('drive')
  connection.on('fileUpdated', update)
  connection.on('folderUpdated', update)
  connection.on('fileDeleted', forget)
  connection.on('folderDeleted', forget)
  onBeforeUnmount(() => connection.dispose())

  return { isSelected, choose, clear: () => select([]) }
}
