/** Lets an element move without end, in step with the seconds. The browser does it by itself: a script would keep the page busy all the time. */
export function moveWithSeconds(element: Element, keyframes: PropertyIndexedKeyframes, duration: number, easing: string): void {
  const motion = element.animate(keyframes, { duration, easing, iterations: Infinity })
  motion.startTime = Number(document.timeline.currentTime) - Date.now() % 1000
}
