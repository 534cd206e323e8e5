import type { NoteContent, PostFormProps } from './noteContent'
import type { DriveFile } from '@/core/api/records/drive'
import { nextTick, onUnmounted, watch } from 'vue'
import { draftKey, DraftSaver, readDraft, writeDraft } from './drafts'
import { contentOf } from './noteContent'

/** Keeps what is being written until it is posted, whatever happens to the form. */
export function useDraft(props: PostFormProps, content: NoteContent) {
  const key = draftKey(props)
  const saver = new DraftSaver(key, () => content)
  let isClosed = false

  onUnmounted(() => {
    isClosed = true
    saver.stop()
  })

  /** Fills the form with what was left unfinished, and follows it from then on. */
  function start() {
    const { instant, mention, specified, initialText, initialFiles, initialNote } = props
    if (initialNote)
      Object.assign(content, contentOf(initialNote))
    // People must see what they are sharing, and not what they once began.
    else if (!instant && !mention && !specified && !initialText && !initialFiles?.length)
      Object.assign(content, readDraft(key))
    // The note itself is gone already.
    if (initialNote)
      writeDraft(key, content)
    watch(content, () => saver.schedule())
  }

  /** Once the note is posted: the cleared form would be saved as a draft, too. */
  async function discard() {
    await nextTick()
    saver.delete()
  }

  /** A file may have arrived after the form was closed. */
  function addFiles(files: DriveFile[]) {
    const target = isClosed ? readDraft(key) ?? content : content
    target.files = [...target.files, ...files.filter(({ id }) => !target.files.some(file => file.id === id))]
    if (isClosed)
      writeDraft(key, target)
  }

  return { start, discard, addFiles }
}
