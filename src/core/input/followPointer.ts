/**
 * Reports the pointer's way from its press to its release, also outside the window.
 * The pressed element needs `touch-action: none`, or a finger scrolls instead.
 */
export function followPointer(press: PointerEvent, onMove: (x: number, y: number) => void, onEnd?: () => void): void {
  const { pointerId } = press
  const element = press.currentTarget as HTMLElement
  const move = (event: PointerEvent) => {
    if (event.pointerId === pointerId)
      onMove(event.clientX, event.clientY)
  }
  const end = (event: PointerEvent) => {
    if (event.pointerId !== pointerId)
      return
    element.removeEventListener('pointermove', move)
    document.removeEventListener('lostpointercapture', end)
    onEnd?.()
  }
  element.setPointerCapture(pointerId)
  element.addEventListener('pointermove', move)
  // Follows every end: the release, a system gesture, and the element's removal.
  document.addEventListener('lostpointercapture', end)
}
