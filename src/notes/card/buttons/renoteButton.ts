/*
 * Opens a menu that echoes the note, takes the echo back or quotes it, and shows who echoed a note
 * when the pointer rests on the button. Each press asks the server anew who has echoed, since the
 * menu's first entry depends on it. The map of changes ties presses together: a menu for a note
 * waits until the running change to that note is over.
 */
import type { ButtonPress, NoteButton } from './noteButton'
import type { UserLite } from '@/core/api/records/user'
import type { MenuItem } from '@/core/popups/menuItem'
import { openPostFormDialog } from '@/compose/openPostFormDialog'
import { $i } from '@/core/account/account'
import { whenSignedIn } from '@/core/account/whenSignedIn'
import { apiRequest } from '@/core/api/request'
import { showRipple } from '@/core/input/directives/ripple'
import { popupAtRest } from '@/core/input/HoverPopup'
import { openFetchedMenu, showError } from '@/core/popups/dialogs'
import { openPopup } from '@/core/popups/popupLayer'
import { $store } from '@/core/stores/preferences'
import { i18n } from '@/locales/i18n'
import { showNoteError } from '../live/showNoteError'
import { bringUpToDate, takeCountsFrom } from '../live/useNoteCapture'
import { canRenote } from './renoting'

/**
 * Set on the button by look with the note's id, and looked up by the popup at the end.
 */
const whoRenoted = 'data-who-renoted'

/** Echoes the note or takes that back, and quotes it. */
export const renoteButton: NoteButton = {
  // A note that can't be passed on keeps a disabled button, without the attribute and so without
  // the popup.
  look: note => canRenote(note)
    ? { icon: 'ph-repeat-bold', tooltip: i18n.ts.renote, count: note.renoteCount, [whoRenoted]: note.id }
    : { icon: 'ph-prohibit-bold', label: i18n.ts.cantRenote, disabled: true },

  press: whenSignedIn((press) => {
    const { button, viaKeyboard } = press
    return openFetchedMenu(() => fetchMenu(press), button, { viaKeyboard }).catch(showError)
  }),
}

/** By note, the echo that is on its way, or what takes one back: before it's answered, nobody knows what a further press means. */
const changes = new Map<string, Promise<void>>()

/**
 * Fetches the renoters only after the wait, or an echo still on its way would be missing and the
 * menu would offer a second one.
 */
async function fetchMenu(press: ButtonPress): Promise<MenuItem[]> {
  const note = press.view.shown.value
  // Goes on at once when nothing is pending. A failed change doesn't reject here, as its error is
  // caught before it's stored.
  await changes.get(note.id)
  // Wraps a request as a menu action: it's stored under the note's id, its failure is shown at the
  // note, and it removes itself when done, so the map holds only running changes.
  const change = (request: () => Promise<void>) => () =>
    void changes.set(note.id, request().catch(error => showNoteError(note.id, error)).finally(() => changes.delete(note.id)))
  const renoters = await fetchRenoters(note.id)
  return [
    renoters.some(({ id }) => id === $i?.id)
      ? { icon: 'ph-trash-bold', text: i18n.ts.unrenote, danger: true, action: change(() => unrenote(note.id)) }
      : { icon: 'ph-repeat-bold', text: i18n.ts.renote, action: change(() => renote(press)) },
    $store.state.seperateRenoteQuote
      ? undefined
      : { icon: 'ph-quotes-bold', text: i18n.ts.quote, action: () => openPostFormDialog({ renote: note }) },
  ]
}

/**
 * The echo takes over the note's visibility, so a note for 'home' isn't echoed more widely. Counts
 * and onRenoted follow only after the server's answer.
 */
async function renote({ view, button, viaKeyboard, onRenoted }: ButtonPress): Promise<void> {
  const note = view.shown.value
  if (!viaKeyboard)
    showRipple(button)
  const { createdNote } = await apiRequest('notes/create', { renoteId: note.id, visibility: note.visibility })
  takeCountsFrom(createdNote)
  onRenoted?.(note)
}

async function unrenote(noteId: string): Promise<void> {
  await apiRequest('notes/unrenote', { noteId })
  // Nobody else tells of it where the echo itself isn't shown.
  await bringUpToDate(noteId)
}

/**
 * Serves both the menu and the popup, with eleven echoes at most.
 */
async function fetchRenoters(noteId: string): Promise<UserLite[]> {
  const renotes = await apiRequest('notes/renotes', { noteId, limit: 11 })
  return renotes.map(({ user }) => user)
}

// Registered once when the module loads, for whatever element carries the attribute.
popupAtRest(whoRenoted, 300, async (showing, targetElement) => {
  // A failure counts as nobody: a popup that merely isn't shown needs no error message.
  const users = await fetchRenoters(targetElement.getAttribute(whoRenoted)!).catch(() => [])
  // The pointer may have left during the request. The total is read from the button's text,
  // because the list of users is capped.
  if (users.length && showing.value)
    openPopup(() => import('@/ui/overlays/OvUsersTooltip.vue'), { showing, users, count: Number(targetElement.textContent), targetElement }, {}, 'closed')
})
