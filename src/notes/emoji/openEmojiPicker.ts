/*
 * Opens one emoji picker at a time and inserts what is chosen at the caret of the text field
 * focused last. A listener on the document follows the focus until the popup has closed, which
 * also lets the next one open.
 */
import { openPopup } from '@/core/popups/popupLayer'
import { insertAtCaret } from '@/core/text/caret'

type TextField = HTMLTextAreaElement | HTMLInputElement

let isOpen = false

/** Lets people choose an emoji for the text field that they were in last; `field` to begin with. */
export function openEmojiPicker(src: HTMLElement, options: { showPinned?: boolean, asReactionPicker?: boolean, asPopup?: boolean }, field: TextField): void {
  if (isOpen)
    return
  isOpen = true
  let target = field
  let isChosen = false
  const follow = ({ target: focused }: FocusEvent) => {
    // Focus in a field with this attribute leaves the target as it was.
    if (focused instanceof Element && focused.matches(':is(input, textarea):not([data-prevent-emoji-insert])'))
      target = focused as TextField
  }
  document.addEventListener('focusin', follow)
  const popup = openPopup(() => import('./OvEmojiPickerDialog.vue'), { src, ...options }, {
    done: (emoji) => {
      insertAtCaret(target, emoji)
      isChosen = true
    },
    closed: async () => {
      document.removeEventListener('focusin', follow)
      isOpen = false
      ;(await popup).dispose()
      // Without a choice the focus stays where it is.
      if (isChosen)
        target.focus()
    },
  })
}
