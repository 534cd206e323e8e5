import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { computed, shallowRef } from 'vue'
import { draggedDriveFile, draggedDriveFolder, dropEffectOf } from './dragData'

/** What a folder reports, whether it stands in the list or on the way to the open one. */
export interface FolderEvents {
  open: [folderId: string | null]
  upload: [files: File[], folderId: string | null]
  takeFile: [file: DriveFile, folderId: string | null]
  takeFolder: [folder: DriveFolder, folderId: string | null]
}

interface DropHandlers {
  /** nothing is accepted while it answers true */
  refuses?: () => boolean
  onUpload: (files: File[]) => void
  onFile: (file: DriveFile) => void
  /** where there is room for folders */
  onFolder?: (folder: DriveFolder) => void
  /** anything else that is dragged is the business of text fields in the element */
  holdsFields?: boolean
}

/** The one that a drop would reach: of targets within each other only the innermost is marked. */
const hoveredTarget = shallowRef<symbol>()

/** For an element that takes files of the system, and files and folders of the drive. Bind `listeners` with `v-on`. */
export function useDropTarget({ refuses, onUpload, onFile, onFolder, holdsFields }: DropHandlers) {
  const self = Symbol('drop target')
  const hovered = computed(() => hoveredTarget.value === self)

  function accepts({ items, types }: DataTransfer) {
    return !refuses?.() && (items[0]?.kind === 'file' || types[0] === 'ov_drive_file' || (!!onFolder && types[0] === 'ov_drive_folder'))
  }

  /** Keeps the event from everybody else, and gives what is dragged if it can be dropped here. */
  function claim(event: DragEvent): DataTransfer | null {
    event.stopPropagation()
    const data = event.dataTransfer && accepts(event.dataTransfer) ? event.dataTransfer : null
    if (data || !holdsFields)
      event.preventDefault()
    return data
  }

  function over(event: DragEvent) {
    const data = claim(event)
    hoveredTarget.value = data ? self : undefined
    if (event.dataTransfer)
      event.dataTransfer.dropEffect = data ? dropEffectOf(data) : 'none'
  }

  const listeners = {
    dragenter: over,
    dragover: over,
    dragleave(event: DragEvent) {
      // Moving on to a child isn't leaving.
      if (hovered.value && !(event.currentTarget as Element).contains(event.relatedTarget as Element | null))
        hoveredTarget.value = undefined
    },
    drop(event: DragEvent) {
      hoveredTarget.value = undefined
      const data = claim(event)
      if (!data)
        return
      if (data.files.length)
        return onUpload([...data.files])
      const file = draggedDriveFile(data)
      const folder = draggedDriveFolder(data)
      if (file)
        onFile(file)
      else if (folder)
        onFolder?.(folder)
    },
  }

  return { hovered, listeners }
}
