import type { ShallowRef } from 'vue'
import { onBeforeUnmount, onMounted, shallowRef } from 'vue'
import { whenNear } from '@/core/input/elementObservers'

/** Each letter in a filter brings a new list, which the next letter takes away: only who stays that long is worth a request. */
const shortestStay = 300

/** How much there was on each of the last days, for the small curve of a card in a list. It's asked for once the card is near the view. */
export function usePastDays(card: Readonly<ShallowRef<HTMLElement | null>>, ask: () => Promise<number[]>): Readonly<ShallowRef<number[] | undefined>> {
  const days = shallowRef<number[]>()

  async function load() {
    try {
      // Today isn't over yet.
      days.value = (await ask()).slice(1)
    }
    catch (error) {
      console.warn('What was on the last days is unknown:', error)
    }
  }

  let forget = () => {}
  let timer: ReturnType<typeof setTimeout> | undefined
  onMounted(() => forget = whenNear(card.value!, () => timer = setTimeout(load, shortestStay)))
  onBeforeUnmount(() => {
    forget()
    clearTimeout(timer)
  })
  return days
}
