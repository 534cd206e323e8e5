type TextField = HTMLTextAreaElement | HTMLInputElement

/** Puts text where the caret stands, in place of what is selected, as if it had been typed. */
export function insertAtCaret(field: TextField, text: string): void {
  replaceInField(field, field.selectionStart ?? field.value.length, text)
}

/** Puts text in the place of what stands from `start` to the caret, and the caret behind it or at an offset in it. */
export function replaceInField(field: TextField, start: number, text: string, caret = text.length): void {
  field.setRangeText(text, start, field.selectionEnd ?? field.value.length, 'end')
  if (caret !== text.length)
    field.setSelectionRange(start + caret, start + caret)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}
