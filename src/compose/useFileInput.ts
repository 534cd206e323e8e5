import type { DriveFile } from '@/core/api/records/drive'
import { $store } from '@/core/stores/preferences'
import { formatDatePattern } from '@/core/text/dateTime'
import { uploadToDrive } from '@/drive/uploader'
import { useDropTarget } from '@/drive/useDropTarget'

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

  const { hovered: isDraggedOver, listeners: dropListeners } = useDropTarget({
    holdsFields: true,
    onUpload: files => files.forEach(file => upload(file, file.name)),
    onFile: file => addFiles([file]),
  })

  /** Resolves when everything is there; rejects when something failed. */
  const filesArrived = async () => void await Promise.all(arrivals)

  return { pasteFiles, expectFiles, filesArrived, isDraggedOver, dropListeners }
}

function pastedFileName({ name, lastModified }: File, number: number): string {
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.')) : ''
  return formatDatePattern(new Date(lastModified), $store.state.pastedFileName).replaceAll('{{number}}', String(number)) + extension
}
