type TextField = HTMLTextAreaElement | HTMLInputElement

/** Puts text where the caret stands, in place of what is selected, as if it had been typed. */
export function insertAtCaret(field: TextField, text: string): void {
  replaceInField(field, field.selectionStart ?? field.value.length, text)
}

/** Puts text in the place of what stands from `start` to the caret, and the caret behind it or at an offset in it. */
export function replaceInField(field: TextField, start: number, text: string, caret = text.length): void {
  const end = field.selectionEnd ?? field.value.length
  const isTyped = document.activeElement === field && typeAt(field, start, end, text)
  if (!isTyped)
    field.setRangeText(text, start, end, 'end')
  if (caret !== text.length)
    field.setSelectionRange(start + caret, start + caret)
  if (!isTyped)
    field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** The only way for which browsers keep what they need to undo it. */
function typeAt(field: TextField, start: number, end: number, text: string): boolean {
  field.setSelectionRange(start, end)
  return !!document.execCommand?.('insertText', false, text)
}
