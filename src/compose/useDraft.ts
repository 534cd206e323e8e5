import type { HeldDraft, Sent } from './HeldDraft'
import type { NoteContent, PostFormProps } from './noteContent'
import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import type { Attachment } from '@/drive/attachments'
import { computed, nextTick, onBeforeUnmount, shallowRef, watch } from 'vue'
import { filesOf } from '@/drive/attachments'
import { newDraft, takeDraft } from './HeldDraft'
import { contentOf } from './noteContent'

/** Forms for the same purpose go on with each other's drafts. */
function purposeOf({ channel, renote, reply }: PostFormProps): string {
  return (channel ? `channel:${channel.id}` : '')
    + (renote ? `renote:${renote.id}` : reply ? `reply:${reply.id}` : 'note')
}

/** Keeps what is being written until it is posted, whatever happens to the form. */
export function useDraft(props: PostFormProps, content: NoteContent, bodyOf: (content: NoteContent) => NoteDraftBody) {
  const draft = shallowRef<HeldDraft>()
  const started = start()
  watch(content, () => draft.value?.scheduleSave())
  // At once: when a widget is moved, its next form begins before this one has gone.
  onBeforeUnmount(() => draft.value ? draft.value.close() : void started.then(draft => draft.close()))

  /** Fills the form with what was left unfinished. */
  async function start(): Promise<HeldDraft> {
    const { instant, mention, specified, initialText, initialFiles, initialNote } = props
    if (initialNote)
      Object.assign(content, contentOf(initialNote))
    const purpose = purposeOf(props)
    const { text } = content
    // People must see what they are sharing, and not what they once began.
    const isFree = !initialNote && !instant && !mention && !specified && !initialText && !initialFiles?.length
    let found = isFree ? await takeDraft(purpose, content, bodyOf) : undefined
    // Somebody types faster than the browser looks.
    if (found && content.text !== text) {
      found.close()
      found = undefined
    }
    found?.fill(content)
    draft.value = found ?? await newDraft(purpose, content)
    // The note itself is gone already, and what was typed meanwhile is to be saved, too.
    if (initialNote || content.text !== text)
      draft.value.save()
    return draft.value
  }

  /** Once the note is posted: the cleared form would be saved as a draft, too. */
  async function discard() {
    await nextTick()
    draft.value?.delete()
    // Files that came too late for it are the next note's.
    if (filesOf(content.files).length)
      draft.value?.save()
  }

  return {
    started,
    discard,
    follow: async (sending: Promise<Sent>) => (await started).follow(sending),
    attach: async (attachments: Attachment[]) => (await started).attach(attachments),
    isKept: computed(() => draft.value?.isKept.value ?? true),
  }
}
