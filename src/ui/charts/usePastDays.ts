import type { ShallowRef } from 'vue'
import { onBeforeUnmount, onMounted, shallowRef } from 'vue'
import { whenNear } from '@/core/input/elementObservers'

/**
 * How much there was on each of the last days, for the small curve of a card in a list. It's asked for once the card comes
 * near the view: each letter in a filter brings a new list, of which most is out of sight.
 */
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
  onMounted(() => forget = whenNear(card.value!, load))
  onBeforeUnmount(() => forget())
  return days
}
