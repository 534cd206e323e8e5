import type { DriveFile } from '@/core/api/records/drive'
import { ref } from 'vue'
import { $store } from '@/core/stores/preferences'
import { formatDatePattern } from '@/core/text/dateTime'
import { draggedDriveFile, dropEffectOf } from '@/drive/dragData'
import { uploadToDrive } from '@/drive/uploader'

/** Takes files that are pasted or dropped into a form, and knows of all that are still on their way. */
export function useFileInput(addFiles: (files: DriveFile[]) => void) {
  const arrivals = new Set<Promise<unknown>>()

  function expectFiles(arrival: Promise<unknown>) {
    arrivals.add(arrival)
    // The uploader has told already that it failed.
    arrival.catch(() => {}).finally(() => arrivals.delete(arrival))
  }

  const upload = (file: File, name: string) =>
    expectFiles(uploadToDrive(file, $store.state.uploadFolder, name).then(uploaded => addFiles([uploaded])))

  /** The clipboard can only be read during the event: all files first. */
  function pasteFiles({ clipboardData }: ClipboardEvent) {
    const files = [...clipboardData?.items ?? []].map(item => item.kind === 'file' ? item.getAsFile() : null)
    files.forEach((file, index) => file && upload(file, pastedFileName(file, index + 1)))
  }

  const isDraggedOver = ref(false)

  /** Dragged text is the text field's own business. */
  const holdsFile = (data: DataTransfer | null) => data?.items[0]?.kind === 'file' || data?.types[0] === 'ov_drive_file'

  function dragOver(event: DragEvent) {
    event.stopPropagation()
    const data = event.dataTransfer
    if (!data || !holdsFile(data))
      return
    event.preventDefault()
    isDraggedOver.value = true
    data.dropEffect = dropEffectOf(data)
  }

  const dropListeners = {
    dragenter: dragOver,
    dragover: dragOver,
    dragleave(event: DragEvent) {
      if (!(event.currentTarget as Element).contains(event.relatedTarget as Element | null))
        isDraggedOver.value = false
    },
    drop(event: DragEvent) {
      event.stopPropagation()
      isDraggedOver.value = false
      const data = event.dataTransfer
      if (!data || !holdsFile(data))
        return
      event.preventDefault()
      const file = draggedDriveFile(data)
      if (data.files.length)
        [...data.files].forEach(file => upload(file, file.name))
      else if (file)
        addFiles([file])
    },
  }

  /** Resolves when everything is there; rejects when something failed. */
  const filesArrived = async () => void await Promise.all(arrivals)

  return { pasteFiles, expectFiles, filesArrived, isDraggedOver, dropListeners }
}

function pastedFileName({ name, lastModified }: File, number: number): string {
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.')) : ''
  return formatDatePattern(new Date(lastModified), $store.state.pastedFileName).replaceAll('{{number}}', String(number)) + extension
}
