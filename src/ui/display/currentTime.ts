import type { ShallowRef } from 'vue'
import { onScopeDispose, shallowRef } from 'vue'

const now = shallowRef(Date.now())
let users = 0
let timer: ReturnType<typeof setInterval> | undefined

function tick() {
  requestAnimationFrame(() => now.value = Date.now())
}

/** The time, every ten seconds: one clock for all who look at it, and none while nobody does. */
export function useCurrentTime(): Readonly<ShallowRef<number>> {
  if (users++ === 0) {
    now.value = Date.now()
    timer = setInterval(tick, 10_000)
  }
  onScopeDispose(() => {
    if (--users === 0)
      clearInterval(timer)
  })
  return now
}
