import type { Ref } from 'vue'
import { watch } from 'vue'
import { useInSight } from '@/core/input/useInSight'

/** Calls with each new second, as long as somebody can see the clock's element. */
export function useTicks(clock: Readonly<Ref<Element | null>>, tick: () => void): void {
  watch(useInSight(clock), (isInSight, _, onCleanup) => {
    if (!isInSight)
      return
    let timer: ReturnType<typeof setTimeout>
    const run = () => {
      tick()
      timer = setTimeout(run, 1000 - Date.now() % 1000)
    }
    run()
    onCleanup(() => clearTimeout(timer))
  })
}
