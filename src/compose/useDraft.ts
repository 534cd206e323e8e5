import type { NoteContent, PostFormProps } from './noteContent'
import type { DriveFile } from '@/core/api/records/drive'
import { nextTick, onUnmounted, watch } from 'vue'
import { draftKey, DraftSaver, readDraft, writeDraft } from './drafts'
import { contentOf } from './noteContent'

/** Notes on their way to the server, by the draft that holds them until they are there. */
const underWay = new Map<string, Promise<unknown>>()

/** Keeps what is being written until it is posted, whatever happens to the form. */
export function useDraft(props: PostFormProps, content: NoteContent) {
  const key = draftKey(props)
  const saver = new DraftSaver(key, () => content)
  let isClosed = false

  onUnmounted(() => {
    isClosed = true
    saver.stop()
  })

  /** Fills the form with what was left unfinished, and follows it from then on. Gives the sending of just that, if it is under way. */
  function start(): Promise<unknown> | undefined {
    const { instant, mention, specified, initialText, initialFiles, initialNote } = props
    // People must see what they are sharing, and not what they once began.
    const restores = !initialNote && !instant && !mention && !specified && !initialText && !initialFiles?.length
    if (initialNote)
      Object.assign(content, contentOf(initialNote))
    else if (restores)
      Object.assign(content, readDraft(key))
    // The note itself is gone already.
    if (initialNote)
      writeDraft(key, content)
    watch(content, () => saver.schedule())
    return restores ? underWay.get(key) : undefined
  }

  function follow(sending: Promise<unknown>) {
    underWay.set(key, sending)
    sending.catch(() => {}).finally(() => underWay.delete(key))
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

  return { start, follow, discard, addFiles }
}
