import type { Keymap } from '@/core/input/hotkeys'
import { makeHotkeyHandler } from '@/core/input/hotkeys'
import { focusNext, focusPrev } from '@/ui/display/focus'
import { noteViewOf, pressNoteButton } from './buttons/drawNoteFooter'

// The listeners stand on the note's element: it tells them which note is meant, so all notes share them.
const noteOf = ({ currentTarget }: Event) => currentTarget as HTMLElement

const keys: Keymap = {
  'r': event => pressNoteButton(noteOf(event), 'reply'),
  'e|a|plus': event => pressNoteButton(noteOf(event), 'react'),
  'q': event => pressNoteButton(noteOf(event), 'renote'),
  'm|o': event => pressNoteButton(noteOf(event), 'menu'),
  's': (event) => {
    const { isContentShown } = noteViewOf(noteOf(event))
    isContentShown.value = !isContentShown.value
  },
  'esc': () => (document.activeElement as HTMLElement | null)?.blur(),
}

/** The keys of a note on its own page. */
export const onNoteKey = listener(keys)

/** The keys of a note in a list. */
export const onCardKey = listener({
  ...keys,
  'up|k|shift+tab': event => focusPrev(noteOf(event)),
  'down|j|tab': event => focusNext(noteOf(event)),
})

function listener(keymap: Keymap): (event: KeyboardEvent) => void {
  const handle = makeHotkeyHandler(keymap)
  return (event) => {
    // In a window or a drawer Escape closes that.
    if (event.key !== 'Escape' || !(event.target as Element).closest('[role="dialog"]'))
      handle(event)
  }
}
