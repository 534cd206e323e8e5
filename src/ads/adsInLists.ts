/** Puts something after every third child, say, but never at the end. */
export function insertBetween(container: HTMLElement, every: number, make: (index: number) => HTMLElement): void {
  Array.from(container.children)
    .filter((child, index, { length }) => (index + 1) % every === 0 && index < length - 1)
    .forEach((child, index) => child.after(make(index)))
}

/** The mark by which people tell an ad from what stands around it. */
export function adMark(): HTMLElement {
  const mark = document.createElement('div')
  mark.className = 'ad-indicator'
  mark.textContent = 'Ad'
  return mark
}
