/** Returns whether the text was copied. Works on plain http too, where the browser has no clipboard interface. */
export function copyTextToClipboard(text: string): boolean {
  const focused = document.activeElement
  const container = document.createElement('div')
  // Preformatted and selectable, also where the page forbids selection.
  const content = document.createElement('pre')
  content.style.userSelect = 'text'
  content.style.setProperty('-webkit-user-select', 'text')
  content.textContent = text
  container.style.cssText = 'position: fixed; left: -9999px'
  container.append(content)
  document.body.append(container)
  document.getSelection()?.selectAllChildren(container)
  const copied = document.execCommand('copy')
  container.remove()
  if (focused instanceof HTMLElement)
    focused.focus({ preventScroll: true })
  return copied
}
