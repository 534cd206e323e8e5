import { isTyping } from './hotkeys'
import './guestFrames.css'

/*
 * Pages from outside stand in frames of the class `guest-frame`. Their scripts can take the focus at any time, and with it
 * what somebody is writing to a friend. So they can't be pressed while a field of the client has the focus: one that gets
 * it all the same has taken it, and isn't there any more while people write. One with `data-away` never is.
 */

const { documentElement: root } = document
const noteWriting = () => root.classList.toggle('_writing_', isTyping())

document.addEventListener('focusin', noteWriting)
// Not all browsers say so when a field is taken out of the page.
document.addEventListener('pointerdown', noteWriting, true)
document.addEventListener('focusout', ({ target }) => {
  // Who has the focus now is known a moment later.
  setTimeout(() => {
    const frame = document.activeElement
    if (!root.matches('._writing_') || !frame?.matches('.guest-frame'))
      return noteWriting()
    frame.setAttribute('data-away', '')
    ;(target as HTMLElement).focus({ preventScroll: true })
  })
})
