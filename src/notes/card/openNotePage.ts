import type { Note } from '@/core/api/records/note'
import type { Router } from '@/core/router/Router'
import { notePagePath } from '@/ui/display/userPaths'

const controls = 'a, button, input, textarea, select, label, summary, audio, video, iframe, [role="button"], [contenteditable]'

/** For clicks on a note: one that meant the note itself, not something on it, opens the note's page. */
export function openNotePage(event: MouseEvent, note: Pick<Note, 'id'>, router: Router): void {
  // What was clicked may be gone by now, with the control around it: only the event still knows the way up.
  const path = event.composedPath() as Element[]
  const isHandled = event.defaultPrevented
    || path.slice(0, path.indexOf(event.currentTarget as Element)).some(element => element.matches(controls))
  // Selecting a sentence ends with a click, too.
  if (isHandled || getSelection()?.isCollapsed === false)
    return
  // A quoted note lies on the note that quotes it: the inner one answers.
  event.preventDefault()
  router.push(notePagePath(note))
}
