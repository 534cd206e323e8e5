import { clientUrl } from '@/core/instance/address'
import { appendQuery } from '@/core/text/query'

/** Opens a path in a browser window of its own, in the place of an element or in the middle of this window. */
export function popout(path: string, element?: HTMLElement | null): void {
  const address = appendQuery(/^https?:\/\//.test(path) ? path : clientUrl + path, 'zen')
  const { width, height, top, left } = element ? placeOf(element) : centre()
  window.open(address, address, `width=${width}, height=${height}, top=${top}, left=${left}`)
}

function placeOf(element: HTMLElement) {
  const style = getComputedStyle(element)
  const { left, top } = element.getBoundingClientRect()
  return {
    width: Number.parseInt(style.width),
    height: Number.parseInt(style.height),
    top: window.screenY + top,
    left: window.screenX + left,
  }
}

function centre() {
  const { outerHeight, outerWidth, screenX, screenY } = window.top ?? window
  return { width: 400, height: 500, top: outerHeight / 2 + screenY - 250, left: outerWidth / 2 + screenX - 200 }
}
