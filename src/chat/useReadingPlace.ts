import type { ShallowRef } from 'vue'
import type { Place } from '@/core/router/place'
import { nextTick, onActivated, ref } from 'vue'
import { restorePlace } from '@/core/router/place'

const nearEnd = 50

/**
 * Where somebody reads in a list whose end is the newest. The list counts its scroll position from there
 * (`column-reverse`), so what is added at its beginning moves nothing.
 */
export function useReadingPlace(area: Readonly<ShallowRef<HTMLElement | null>>) {
  const isAway = ref(false)
  const newCount = ref(0)
  let distance = 0
  let isGoingUp = false

  /** A page in the cache forgets where its lists were scrolled to. */
  let place: Place | undefined
  let placeTimer: ReturnType<typeof setTimeout> | undefined
  const topOf = (element: Element) => element.getBoundingClientRect().top

  function notePlace(): void {
    const read = isAway.value && area.value?.isConnected && findRead(area.value)
    place = read ? { top: area.value!.scrollTop, rows: [{ element: new WeakRef(read), top: topOf(read) }] } : undefined
  }

  onActivated(() => {
    if (place && area.value)
      void restorePlace(place, area.value)
  })

  function onScroll(): void {
    const before = distance
    distance = -area.value!.scrollTop
    if (distance !== before)
      isGoingUp = distance > before
    isAway.value = distance >= nearEnd
    if (!isAway.value)
      newCount.value = 0
    clearTimeout(placeTimer)
    placeTimer = setTimeout(notePlace, 100)
  }

  function goToEnd(behavior: ScrollBehavior = 'smooth'): void {
    area.value?.scrollTo({ top: 0, behavior })
    isAway.value = false
    newCount.value = 0
  }

  /** The first message in view. Days off screen aren't looked into: that would draw them. */
  function findRead(area: HTMLElement): Element | undefined {
    const { top } = area.getBoundingClientRect()
    const isInView = (element: Element) => element.getBoundingClientRect().bottom > top
    const day = [...area.querySelectorAll('section')].find(isInView)
    return [...day?.querySelectorAll('[data-message-id]') ?? []].find(isInView)
  }

  /**
   * Before the list changes, with the number of messages that join at its end. Whoever has gone up to read hears
   * how many, and what they read doesn't move; everybody else sees them.
   */
  async function listChanges(added = 0): Promise<void> {
    const isReading = isAway.value && (isGoingUp || !added)
    const read = isReading && area.value ? findRead(area.value) : undefined
    const top = read && topOf(read)
    if (isReading)
      newCount.value += added
    await nextTick()
    if (added && !isReading)
      return goToEnd()
    const shift = read?.isConnected ? topOf(read) - top! : 0
    // Even the same value would end a scrolling that is under way.
    if (!shift || !area.value)
      return
    area.value.scrollTop += shift
    distance = -area.value.scrollTop
  }

  return { isAway, newCount, onScroll, goToEnd, listChanges }
}
