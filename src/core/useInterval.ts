import { onActivated, onDeactivated, onMounted, onUnmounted } from 'vue'

/** Repeats something for as long as the component lives. It rests while its page lies in the page cache. */
export function useInterval(
  run: () => void,
  period: number,
  { immediate = false, afterMounted = false }: { immediate?: boolean, afterMounted?: boolean } = {},
): void {
  if (Number.isNaN(period))
    return
  let timer: ReturnType<typeof setInterval> | undefined
  const start = () => {
    if (immediate)
      run()
    timer = setInterval(run, period)
  }
  if (afterMounted)
    onMounted(start)
  else
    start()
  onUnmounted(() => clearInterval(timer))

  let isResting = false
  onDeactivated(() => {
    isResting = true
    clearInterval(timer)
  })
  onActivated(() => {
    if (!isResting)
      return
    isResting = false
    run()
    timer = setInterval(run, period)
  })
}
