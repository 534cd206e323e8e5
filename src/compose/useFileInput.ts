import type { DriveFile } from '@/core/api/records/drive'
import { $store } from '@/core/stores/preferences'
import { formatDatePattern } from '@/core/text/dateTime'
import { uploadChosen } from '@/drive/uploader'
import { useDropTarget } from '@/drive/useDropTarget'

/** Takes files that are pasted or dropped into a form. */
export function useFileInput({ addFiles, expectFile }: {
  addFiles: (files: DriveFile[]) => void
  expectFile: (file: Promise<DriveFile[]>) => void
}) {
  const upload = (file: File, name: string) =>
    expectFile(uploadChosen(file, $store.state.uploadFolder, name))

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

  return { pasteFiles, isDraggedOver, dropListeners }
}

function pastedFileName({ name, lastModified }: File, number: number): string {
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.')) : ''
  return formatDatePattern(new Date(lastModified), $store.state.pastedFileName).replaceAll('{{number}}', String(number)) + extension
}
