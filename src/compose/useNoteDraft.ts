import type { NoteContent, PostFormProps } from './noteContent'
import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import type { Attachment } from '@/drive/attachments'
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { HeldDraft, writtenIn } from './HeldDraft'

/** Forms for the same purpose go on with each other's drafts. */
function purposeOfForm({ channel, renote, reply }: PostFormProps): string {
  return (channel ? `channel:${channel.id}` : '')
    + (renote ? `renote:${renote.id}` : reply ? `reply:${reply.id}` : 'note')
}

/** Keeps what is being written until it is posted, whatever happens to the form. */
export function useNoteDraft(props: PostFormProps, content: NoteContent, bodyOf: (content: NoteContent) => NoteDraftBody) {
  const draft = shallowRef<HeldDraft>()
  const started = start()
  watch(content, () => draft.value?.changed())
  // At once: when a widget is moved, its next form begins before this one has gone.
  onScopeDispose(() => draft.value ? draft.value.close() : void started.then(draft => draft.close()))

  /** Fills the form with what was left unfinished. */
  async function start(): Promise<HeldDraft> {
    const { instant, mention, specified, initialText, initialFiles, initialNote } = props
    const purpose = purposeOfForm(props)
    const given = initialNote ? '' : writtenIn(content)
    const { text } = content
    // People must see what they are sharing, and not what they once began.
    const isFree = !initialNote && !instant && !mention && !specified && !initialText && !initialFiles?.length
    let found = isFree ? await HeldDraft.take(purpose, content, bodyOf) : undefined
    // Somebody types faster than the browser looks.
    if (found && content.text !== text) {
      found.close()
      found = undefined
    }
    if (found)
      found.content = Object.assign(content, found.content)
    draft.value = found ?? await HeldDraft.begin(purpose, content, bodyOf, given)
    // The note itself is gone already, and what was typed meanwhile is to be saved, too.
    draft.value.save()
    return draft.value
  }

  return {
    started,
    attach: async (attachments: Attachment[]) => (await started).attach(attachments),
    isKept: computed(() => draft.value?.isKept.value ?? true),
  }
}
