/*
 * Fetches the account's clips and opens a menu over the note's button, from which the note goes
 * into a new clip or one of the listed ones. If the chosen clip has the note already, the same
 * click leads to an offer to take it out. After each change `tellChange` announces `clipNotes`.
 */
import type { NoteMenuContext } from './noteMenu'
import type { Clip } from '@/core/api/records/collections'
import type { Note } from '@/core/api/records/note'
import { createClip } from '@/clips/clipActions'
import { apiRequest, isAPIError } from '@/core/api/request'
import { apiRequestWithDialog, askToDelete, openPopupMenu, runWithWaitingDialog, showError } from '@/core/popups/dialogs'
import { plain } from '@/core/text/plain'
import { i18n } from '@/locales/i18n'
import { tellChange } from '@/ui/lists/changes'

/**
 * The error `id` that `addToClip` answers with an offer to remove the note instead of an error
 * message.
 */
const alreadyClipped = '734806c4-542c-463a-9311-15c512803965'

/** Offers the account's clips to put a note into, and a new one. */
export async function openClipMenu(note: Note, context: NoteMenuContext): Promise<void> {
  let clips: Clip[]
  try {
    clips = await apiRequest('clips/list')
  }
  catch (error) {
    // No menu opens then.
    console.error('The clips could not be listed:', error)
    return
  }
  openPopupMenu([
    { icon: 'ph-plus-bold', text: i18n.ts.createNew, action: () => addToNewClip(note) },
    null,
    ...clips.map(clip => ({ text: clip.name, action: () => addToClip(note, clip, context) })),
  ], context.menuButton.value)
}

async function addToNewClip(note: Note): Promise<void> {
  const clip = await createClip()
  // Without a new clip there's nothing to add the note to.
  if (!clip)
    return
  await apiRequestWithDialog('clips/add-note', { clipId: clip.id, noteId: note.id })
  tellChange('clipNotes')
}

function addToClip(note: Note, clip: Clip, { currentClipPage, isDeleted }: NoteMenuContext): void {
  const params = { clipId: clip.id, noteId: note.id }
  const adding = apiRequest('clips/add-note', params)
  // This branch needs its own empty handler, or a failure would count as an unhandled rejection
  // here; the error itself is dealt with below.
  adding.then(() => tellChange('clipNotes'), () => {})
  runWithWaitingDialog(adding, null, async (error) => {
    if (!isAPIError(error) || error.id !== alreadyClipped) {
      showError(error)
      return
    }
    if (!await askToDelete(i18n.t('confirmToUnclipAlreadyClippedNote', { name: plain(clip.name) }), 'clips/remove-note', params))
      return
    tellChange('clipNotes')
    // The card disappears only on the page of the very clip that lost the note; elsewhere the note
    // still belongs where it's shown.
    if (currentClipPage?.value?.id === clip.id)
      isDeleted.value = true
  })
}
