/*
 * Turns a downward drag of a finger at the top of an element into a distance and, once that is far
 * enough, into a refresh. The start of a touch sets up listeners for this touch, its moves add to
 * the distance, and its end either refreshes or lets the distance shrink back to zero. The caller
 * draws from the returned refs, which also guard the steps against each other.
 */
import type { Ref } from 'vue'
import { onBeforeUnmount, onMounted, ref } from 'vue'

const releaseTime = 120

/** Whatever is scrolled down around the finger scrolls back first. */
const isScrolled = (element: Element | null): boolean => !!element && (!!element.scrollTop || isScrolled(element.parentElement))

/** Follows a finger that pulls an element down at its top, and refreshes once it is let go far enough. */
export function usePull(root: Readonly<Ref<HTMLElement | null>>, { threshold, isDisabled, refresh }: {
  threshold: number
  isDisabled: () => boolean
  refresh: () => Promise<unknown>
}) {
  const distance = ref(0)
  const pulling = ref(false)
  const refreshing = ref(false)
  const pastThreshold = ref(false)

  let start: { x: number, y: number } | null = null
  let currentY = 0
  let frame = 0
  let following: AbortController | undefined

  function begin({ touches, target }: TouchEvent) {
    // A second finger finds `start` set and is ignored, so one touch never gets two sets of
    // listeners.
    if (refreshing.value || isDisabled() || start)
      return
    // Stops a running shrink. Its promise then stays pending, so the earlier `end` can't reset
    // `pulling` under the new finger, which goes on from the distance that is left.
    cancelAnimationFrame(frame)
    const { clientX: x, clientY: y } = touches[0]!
    start = { x, y }
    currentY = y

    // Only a listener that may cancel the scrolling can hold it up: it is there only where a pull can begin.
    const passive = isScrolled(target as Element)
    following = new AbortController()
    const { signal } = following
    // Touch events go to the element where the touch began, even if a redraw has since removed it
    // from the root.
    target!.addEventListener('touchmove', move as EventListener, { passive, signal })
    target!.addEventListener('touchend', () => end(true), { signal })
    target!.addEventListener('touchcancel', () => end(false), { signal })
  }

  function move(event: TouchEvent) {
    if (refreshing.value || isDisabled() || !start)
      return
    const { clientX: x, clientY: y } = event.touches[0]!
    const step = y - currentY
    if (!pulling.value && Math.abs(x - start.x) > Math.abs(y - start.y))
      return void end(false)
    // Kept up to date even when the step doesn't count: from 100 to 90 and back to 95 adds 5, not
    // nothing.
    currentY = y
    if (step <= 0 || isScrolled(event.target as Element))
      return
    if (event.cancelable)
      event.preventDefault()
    pulling.value = true
    distance.value += step
    pastThreshold.value = distance.value >= threshold
  }

  async function end(released: boolean) {
    // The shared signal removes all three listeners at once.
    following?.abort()
    start = null
    if (!pulling.value || refreshing.value)
      return
    if (released && pastThreshold.value) {
      pastThreshold.value = false
      refreshing.value = true
      await shrinkTo(threshold)
      await refresh()
    }
    pastThreshold.value = false
    await shrinkTo(0)
    pulling.value = false
    refreshing.value = false
  }

  function shrinkTo(target: number): Promise<void> {
    const from = distance.value
    const began = performance.now()
    return new Promise((resolve) => {
      function step() {
        const done = Math.min((performance.now() - began) / releaseTime, 1)
        // With 100 to shrink to 60, 30 of the 120 ms give 90. The inner minimum keeps the distance
        // from ever growing, even where it is below the target already.
        distance.value = Math.min(distance.value, from - (from - target) * done)
        if (done < 1 && distance.value > target)
          frame = requestAnimationFrame(step)
        else
          resolve()
      }
      step()
    })
  }

  onMounted(() => root.value!.addEventListener('touchstart', begin, { passive: true }))
  onBeforeUnmount(() => {
    cancelAnimationFrame(frame)
    following?.abort()
  })

  return { distance, pulling, refreshing, pastThreshold }
}
