import { onActivated, onDeactivated, onUnmounted, watch } from 'vue'

/** Calls at once and then each second, or so often that hundredths can be read. It rests in the page cache. */
export function useTicks(tick: () => void, showsHundredths: () => boolean): void {
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  function start() {
    stop()
    tick()
    timer = setInterval(tick, showsHundredths() ? 10 : 1000)
  }
  watch(showsHundredths, start, { immediate: true })
  onActivated(start)
  onDeactivated(stop)
  onUnmounted(stop)
}
