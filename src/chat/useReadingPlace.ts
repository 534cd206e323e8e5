import type { ShallowRef } from 'vue'
import { nextTick, ref } from 'vue'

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

  function onScroll(): void {
    const before = distance
    distance = -area.value!.scrollTop
    isGoingUp = distance > before
    isAway.value = distance >= nearEnd
    if (!isAway.value)
      newCount.value = 0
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

  /** Before the list changes: what is being read must not move. */
  async function keepPlace(): Promise<void> {
    const read = area.value && distance > 0 && findRead(area.value)
    if (!read)
      return
    const { top } = read.getBoundingClientRect()
    await nextTick()
    if (read.isConnected)
      area.value!.scrollTop += read.getBoundingClientRect().top - top
  }

  /** New messages at the end: whoever has gone up to read hears how many, everybody else sees them. */
  async function follow(count: number): Promise<void> {
    if (isAway.value && isGoingUp) {
      newCount.value += count
      return
    }
    await nextTick()
    goToEnd()
  }

  return { isAway, newCount, onScroll, goToEnd, keepPlace, follow }
}
