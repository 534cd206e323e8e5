import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { ref } from 'vue'
import { draggedDriveFile, draggedDriveFolder } from './dragData'

interface DropHandlers {
  /** nothing is accepted while it answers true */
  refuses?: () => boolean
  onUpload: (files: File[]) => void
  onFile: (file: DriveFile) => void
  onFolder: (folder: DriveFolder) => void
}

/** For an element that takes files of the system, and files and folders of the drive. Bind `listeners` with `v-on`. */
export function useDropTarget({ refuses, onUpload, onFile, onFolder }: DropHandlers) {
  const hovered = ref(false)

  function accepts({ items, types }: DataTransfer) {
    return !refuses?.() && (items[0]?.kind === 'file' || types[0] === 'ov_drive_file' || types[0] === 'ov_drive_folder')
  }

  function over(event: DragEvent) {
    const data = event.dataTransfer
    if (!data)
      return
    event.preventDefault()
    event.stopPropagation()
    hovered.value = accepts(data)
    if (!hovered.value)
      data.dropEffect = 'none'
    else
      data.dropEffect = data.effectAllowed === 'all' ? 'copy' : 'move'
  }

  const listeners = {
    dragenter: over,
    dragover: over,
    dragleave(event: DragEvent) {
      // Moving on to a child isn't leaving.
      if (!(event.currentTarget as Element).contains(event.relatedTarget as Element | null))
        hovered.value = false
    },
    drop(event: DragEvent) {
      event.preventDefault()
      event.stopPropagation()
      hovered.value = false
      const data = event.dataTransfer
      if (!data || !accepts(data))
        return
      if (data.files.length)
        return onUpload([...data.files])
      const file = draggedDriveFile(data)
      const folder = draggedDriveFolder(data)
      if (file)
        onFile(file)
      else if (folder)
        onFolder(folder)
    },
  }

  return { hovered, listeners }
}
