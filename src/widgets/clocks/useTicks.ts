import type { Ref } from 'vue'
import { watch } from 'vue'
import { useInSight } from '@/core/input/useInSight'

/** Calls with each new second, or so often that hundredths can be read, as long as somebody can see the clock's element. */
export function useTicks(clock: Readonly<Ref<Element | null>>, tick: () => void, showsHundredths = () => false): void {
  watch([useInSight(clock), showsHundredths], ([isInSight, isFast], _, onCleanup) => {
    if (!isInSight)
      return
    let timer: ReturnType<typeof setTimeout>
    const run = () => {
      tick()
      timer = setTimeout(run, isFast ? 10 : 1000 - Date.now() % 1000)
    }
    run()
    onCleanup(() => clearTimeout(timer))
  })
}
