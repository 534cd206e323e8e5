import type { Note } from '@/core/api/records/note'
import type { Router } from '@/core/router/Router'
import { notePagePath } from '@/ui/display/userPaths'

const controls = 'a, button, input, textarea, select, label, summary, audio, video, iframe, [role="button"], [contenteditable]'

/** Whether a click on a note meant the note itself, not something on it. */
export function isForNote(event: MouseEvent): boolean {
  // What was clicked may be gone by now, with the control around it: only the event still knows the way up.
  const path = event.composedPath() as Element[]
  return !event.defaultPrevented
    && !path.slice(0, path.indexOf(event.currentTarget as Element)).some(element => element.matches(controls))
}

/** For clicks on a note. */
export function openNotePage(event: MouseEvent, note: Pick<Note, 'id'>, router: Router): void {
  // Selecting a sentence ends with a click, too.
  if (!isForNote(event) || getSelection()?.isCollapsed === false)
    return
  // A quoted note lies on the note that quotes it: the inner one answers.
  event.preventDefault()
  router.push(notePagePath(note))
}
