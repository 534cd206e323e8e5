import { $store } from '@/core/stores/preferences'
import { pressNoteButton } from './buttons/drawNoteFooter'
import { isForNote } from './openNotePage'

/** For people who want the reactions in place of the browser's menu. */
export function reactOnRightClick(event: MouseEvent): void {
  // A finger that rests on a text selects it.
  if (!$store.state.useReactionPickerForContextMenu || (event as PointerEvent).pointerType === 'touch' || !isForNote(event))
    return
  event.preventDefault()
  pressNoteButton(event.currentTarget as HTMLElement, 'react')
}
