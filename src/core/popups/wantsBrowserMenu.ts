/** Whether a right click is better served by the browser's own menu: on links, fields, pictures and selected text. */
export function wantsBrowserMenu({ target }: Event): boolean {
  return !!(target as Element).closest('a, input, textarea, img, video, canvas, [contenteditable]') || !!window.getSelection()?.toString()
}
