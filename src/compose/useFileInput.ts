/*
 * Gives a form its handlers for pasting and dropping, which hand what they find to attach. Pasted
 * and dropped files go through uploadChosen, one call of attach for each, while a file that
 * arrives through onFile is attached without an upload.
 */
import type { Attachment } from '@/drive/attachments'
import { $store } from '@/core/stores/preferences'
import { formatDatePattern } from '@/core/text/dateTime'
import { attached } from '@/drive/attachments'
import { uploadChosen } from '@/drive/uploader'
import { useDropTarget } from '@/drive/useDropTarget'

/** Takes files that are pasted or dropped into a form. */
export function useFileInput(attach: (attachments: Attachment[]) => void) {
  const upload = (file: File, name: string) =>
    attach([uploadChosen(file, $store.state.uploadFolder, name)])

  /** The clipboard can only be read during the event: all files first. */
  function pasteFiles({ clipboardData }: ClipboardEvent) {
    const files = [...clipboardData?.items ?? []].map(item => item.kind === 'file' ? item.getAsFile() : null)
    // The number counts all clipboard items, not just files: a picture that follows a text item
    // gets 2.
    files.forEach((file, index) => file && upload(file, pastedFileName(file, index + 1)))
  }

  const { hovered: isDraggedOver, listeners: dropListeners } = useDropTarget({
    holdsFields: true,
    onUpload: files => files.forEach(file => upload(file, file.name)),
    onFile: file => attach([attached(file)]),
  })

  return { pasteFiles, isDraggedOver, dropListeners }
}

function pastedFileName({ name, lastModified }: File, number: number): string {
  // Without the check for a dot, lastIndexOf would give -1 and slice the last letter. "a.tar.gz"
  // gives ".gz".
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.')) : ''
  return formatDatePattern(new Date(lastModified), $store.state.pastedFileName).replaceAll('{{number}}', String(number)) + extension
}
