let isWordOpen = false

/** Whether an input method composes a word: it keeps half of it if the focus goes elsewhere. */
export const isComposing = (): boolean => isWordOpen

/**
 * While an input method composes a word, the keys are its own and the field's: nobody else hears of them. Safari has
 * ended that by the time it tells of the last one, the Enter that takes the word, and marks it by the code 229.
 */
export function leaveKeysToInputMethods(): void {
  window.addEventListener('keydown', (event) => {
    if (event.isComposing || event.keyCode === 229)
      event.stopImmediatePropagation()
  }, true)
  window.addEventListener('compositionstart', () => isWordOpen = true, true)
  // Whoever leaves the field composes nothing: not every browser says so.
  for (const end of ['compositionend', 'focusout'])
    window.addEventListener(end, () => isWordOpen = false, true)
}
