/*
 * Builds the entries of a note's menu and carries out what they offer. It settles first which note
 * is meant, then chooses by whether somebody is signed in, whose note it is and whether they
 * moderate; plugin entries come last. An entry is undefined where it has no place, null for a
 * separator, and a promise where its label depends on the server. Actions reach back to the card
 * through the refs in the context: translating fills two of them, deleting and unclipping use
 * isDeleted.
 */
import type { Ref } from 'vue'
import type { NoteView } from '../useNoteView'
import type { Clip } from '@/core/api/records/collections'
import type { Note } from '@/core/api/records/note'
import type { MenuItem } from '@/core/popups/menuItem'
import { openPostFormDialog } from '@/compose/openPostFormDialog'
import { $i, iAmModerator } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { requestDeletion } from '@/core/api/requestDeletion'
import { serverNow } from '@/core/api/serverTime'
import { instanceUrl } from '@/core/instance/address'
import { $instance } from '@/core/instance/instanceMeta'
import { isShareAvailable, shareContent } from '@/core/platform/share'
import { apiRequestWithDialog, askConfirm, askNumber, openPopupMenu, runWithWaitingDialog, showError, showSuccess } from '@/core/popups/dialogs'
import { readStored } from '@/core/storage'
import { copyTextToClipboard } from '@/core/text/clipboard'
import { safeWebAddress } from '@/core/text/links'
import { i18n } from '@/locales/i18n'
import { noteActions } from '@/plugins/pluginHooks'
import { notePagePath, userDisplayName } from '@/ui/display/userPaths'
import { tellChange } from '@/ui/lists/changes'
import { openAbuseReport } from '@/users/abuseReport'
import { pickUser } from '@/users/pickUser'
import { hideNote } from '../hideNote'
import { shownNote } from '../noteRecord'
import { openClipMenu } from './clipMenu'

/**
 * The refs belong to the card and are shared with it, but note is a plain value: the menu keeps to
 * the note it was opened for.
 */
export interface NoteMenuContext extends Pick<NoteView, 'translation' | 'translating' | 'isDeleted'> {
  note: Note
  /** the clip menu opens there */
  menuButton: Readonly<Ref<HTMLElement | null>>
  /** the clip whose page shows the note */
  currentClipPage?: Readonly<Ref<Clip | undefined>> | null
}

/** What the server does with a note when it's told its id alone. */
type NoteAction = `notes/${'favorites' | 'watching' | 'thread-muting'}/${'create' | 'delete'}` | 'i/pin' | 'i/unpin'

/** Everything that can be done with a note beyond its own buttons; for an echo, with the echoed note. */
export function getNoteMenu(context: NoteMenuContext): MenuItem[] {
  // From here on everything is about this note, so context.note, which may be the echo around it,
  // mustn't be used for requests.
  const note = shownNote(context.note)
  const items = $i ? accountItems(note, context) : visitorItems(note)
  // The separator comes with the plugin entries, so without plugins no stray line ends the menu.
  if (noteActions.length) {
    items.push(null, ...noteActions.map(({ title, handler }) => ({
      icon: 'ph-plug-bold',
      text: title,
      action: () => handler(note),
    })))
  }
  return items
}

/**
 * Also the base of the menu for accounts, so nothing here may rely on $i.
 */
function visitorItems(note: Note): MenuItem[] {
  // The url is preferred to the uri; where no usable address comes out, the entry is left out.
  const remoteAddress = safeWebAddress(note.url ?? note.uri)
  return [
    { icon: 'ph-clipboard-text-bold', text: i18n.ts.copyContent, action: () => copy(note.text ?? '') },
    { icon: 'ph-link-simple-bold', text: i18n.ts.copyLink, action: () => copy(addressOf(note)) },
    remoteAddress
      ? { icon: 'ph-arrow-square-out-bold', text: i18n.ts.showOnRemote, action: () => window.open(remoteAddress, '_blank', 'noopener') }
      : undefined,
  ]
}

/**
 * A single notes/state request serves the favorite, watch and mute entries. The list is returned
 * without waiting for it, and those three stay promises until the answer comes.
 */
function accountItems(note: Note, context: NoteMenuContext): MenuItem[] {
  const noteId = note.id
  // $i is set here, as getNoteMenu calls this only for somebody signed in.
  const isMine = note.userId === $i!.id
  const isPinned = $i!.pinnedNoteIds?.includes(noteId)
  // The first call only fixes the endpoint and the second one sends, so building the menu changes
  // nothing on the server.
  const request = (endpoint: NoteAction) => () => apiRequestWithDialog(endpoint, { noteId })
  // Without an answer the entries that need it stay pending.
  const state = apiRequest('notes/state', { noteId }).catch((error) => {
    console.error('The state of the note is unknown:', error)
    // A promise that never settles takes the place of the rejection, which would otherwise pass to
    // each entry derived from it.
    return new Promise<never>(() => {})
  })

  // The order here is the order on screen. The unclip entry brings its own separator, so it adds
  // nothing at all away from the reader's own clip.
  const items: MenuItem[] = [
    ...unclipItems(note, context),
    ...visitorItems(note),
    isShareAvailable()
      ? { icon: 'ph-share-network-bold', text: i18n.ts.share, action: () => openShareMenu(note) }
      : messageItem(note),
    $instance.translatorAvailable
      ? { icon: 'ph-translate-bold', text: i18n.ts.translate, action: () => translate(note, context) }
      : undefined,
    null,
    state.then(({ isFavorited }) => ({
      icon: 'ph-bookmark-simple-bold',
      text: isFavorited ? i18n.ts.unfavorite : i18n.ts.favorite,
      action: request(isFavorited ? 'notes/favorites/delete' : 'notes/favorites/create'),
    })),
    { icon: 'ph-paperclip-bold', text: i18n.ts.clip, action: () => openClipMenu(note, context) },
    isMine
      ? undefined
      : state.then(({ isWatching }) => ({
          icon: isWatching ? 'ph-eye-slash-bold' : 'ph-eye-bold',
          text: isWatching ? i18n.ts.unwatch : i18n.ts.watch,
          action: request(isWatching ? 'notes/watching/delete' : 'notes/watching/create'),
        })),
    state.then(({ isMutedThread }) => ({
      icon: 'ph-speaker-x-bold',
      text: isMutedThread ? i18n.ts.unmuteThread : i18n.ts.muteThread,
      action: request(isMutedThread ? 'notes/thread-muting/delete' : 'notes/thread-muting/create'),
    })),
  ]
  // Pinning is for the author alone. What is pinned comes from the account rather than the
  // server's answer, so this entry is ready at once; without a list of pins it offers to pin.
  if (isMine) {
    items.push({
      icon: 'ph-push-pin-bold',
      text: isPinned ? i18n.ts.unpin : i18n.ts.pin,
      action: request(isPinned ? 'i/unpin' : 'i/pin'),
    })
  }
  if (iAmModerator)
    items.push(null, { icon: 'ph-megaphone-simple-bold', text: i18n.ts.promote, action: () => promote(note) })
  if (!isMine)
    items.push(null, { icon: 'ph-warning-circle-bold', text: i18n.ts.reportAbuse, action: () => report(note) })
  // One separator for both entries below: an author gets two under it, a moderator of somebody
  // else's note only the deletion.
  if (isMine || iAmModerator)
    items.push(null)
  if (isMine)
    items.push({ icon: 'ph-eraser-bold', text: i18n.ts.deleteAndEdit, action: () => deleteAndEdit(note, context) })
  if (isMine || iAmModerator)
    items.push({ icon: 'ph-trash-bold', text: i18n.ts.delete, danger: true, action: () => deleteNote(note, context) })
  return items
}

/**
 * Only the owner of the clip whose page is open can take the note out of it there.
 */
function unclipItems(note: Note, { currentClipPage, isDeleted }: NoteMenuContext): MenuItem[] {
  const clip = currentClipPage?.value
  // Without a clip the left side is undefined, which never equals an id, so this covers that case
  // too.
  if (clip?.userId !== $i!.id)
    return []
  const unclip = async () => {
    // Waits for the removal: if this rejects, the lists aren't told and the card stays.
    await runWithWaitingDialog(requestDeletion('clips/remove-note', { clipId: clip.id, noteId: note.id }))
    tellChange('clipNotes')
    // Marks the card alone; the request above took the note out of the clip and didn't delete it.
    isDeleted.value = true
  }
  return [{ icon: 'ph-minus-circle-bold', text: i18n.ts.unclip, danger: true, action: unclip }, null]
}

/**
 * The note's page on this instance, also for a note that came from another one.
 */
function addressOf(note: Note): string {
  return instanceUrl + notePagePath(note)
}

/**
 * Reports success only when the copying says it worked. A note without text arrives here as an
 * empty string.
 */
function copy(text: string): void {
  if (copyTextToClipboard(text))
    showSuccess()
}

/**
 * Stands in the menu itself where the platform can't share, and otherwise in the share menu beside
 * the platform's own entry.
 */
function messageItem(note: Note) {
  return {
    icon: 'ph-chat-circle-bold',
    text: i18n.ts.shareAsMessage,
    // The message is sent only after somebody is picked; if the picking rejects, no request is
    // made.
    action: async () => {
      const { id: userId } = await pickUser()
      await apiRequestWithDialog('messaging/messages/create', { userId, text: addressOf(note) })
    },
  }
}

function openShareMenu(note: Note): void {
  openPopupMenu([
    {
      icon: 'ph-share-network-bold',
      text: i18n.ts.share,
      // A note without text, such as one with files only, is shared with its title and address.
      action: () => shareContent({
        title: i18n.t('noteOf', { user: userDisplayName(note.user) }),
        text: note.text ?? undefined,
        url: addressOf(note),
      }),
    },
    messageItem(note),
  ])
}

/**
 * Fills the card's refs rather than returning anything; drawNoteContent shows a loading sign for
 * translating and then the translation.
 */
async function translate(note: Note, { translation, translating }: NoteMenuContext): Promise<void> {
  // A translation that is already there is kept and not requested again.
  if (translation.value)
    return
  translating.value = true
  try {
    // The language chosen in the app goes first, then the browser's.
    translation.value = await apiRequest('notes/translate', { noteId: note.id, targetLang: readStored('lang') ?? navigator.language })
  }
  catch (error) {
    showError(error)
  }
  finally {
    // Also after a failure, or the loading sign would stay on the card.
    translating.value = false
  }
}

const day = 24 * 60 * 60 * 1000

/**
 * The server wants a moment, not a duration: 3 days become serverNow() plus 259,200,000
 * milliseconds. The server's time is used because the device's clock may be off.
 */
async function promote(note: Note): Promise<void> {
  const { canceled, result: days } = await askNumber({ title: i18n.ts.numberOfDays })
  if (!canceled)
    await apiRequestWithDialog('admin/promo/create', { noteId: note.id, expiresAt: serverNow() + days * day })
}

/**
 * The report opens with the note's address, at its origin if known and otherwise here, and a
 * dividing line.
 */
function report(note: Note): void {
  openAbuseReport(note.user, `${i18n.t('abuseReportNote', { url: note.url ?? note.uri ?? addressOf(note) })}\n-----\n`)
}

/**
 * Nothing is sent before the confirmation. The request has already been started when hideNote
 * receives it along with the card's ref.
 */
async function deleteNote({ id: noteId }: Note, { isDeleted }: NoteMenuContext): Promise<void> {
  const { canceled } = await askConfirm({ type: 'warning', text: i18n.ts.noteDeleteConfirm })
  if (!canceled)
    hideNote(isDeleted, noteId, requestDeletion('notes/delete', { noteId }))
}

/**
 * The form is filled from the note in memory, so it doesn't need the server to still have it.
 * Reply, quoted note and channel are passed on, which keeps the new note in the same place.
 */
async function deleteAndEdit(note: Note, { isDeleted }: NoteMenuContext): Promise<void> {
  const { canceled } = await askConfirm({ type: 'warning', text: i18n.ts.deleteAndEditConfirm })
  if (canceled)
    return
  hideNote(isDeleted, note.id, requestDeletion('notes/delete', { noteId: note.id }))
  // At once: if that answer were lost, the words would be, too.
  openPostFormDialog({ initialNote: note, renote: note.renote, reply: note.reply, channel: note.channel })
}
