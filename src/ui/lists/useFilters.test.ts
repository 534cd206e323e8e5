/*
 * Replaces the given record twice, first with equal content and then with another host, and
 * records what watchers of the filters see.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref, watch } from 'vue'
import { useFilters } from './useFilters'

it('follows a filter that has changed, and no new record of the same ones', async () => {
  vi.useFakeTimers()
  const given = ref({ host: 'a.example' })
  const seen: string[] = []
  const scope = effectScope()
  scope.run(() => {
    const filters = useFilters(() => given.value)
    watch(filters, ({ host }) => seen.push(host))
  })
  for (const host of ['a.example', 'b.example']) {
    given.value = { host }
    // The watcher has to run first, so that its wait has begun when the timers are run.
    await nextTick()
    await vi.runAllTimersAsync()
  }
  expect(seen).toEqual(['b.example'])
  scope.stop()
  vi.useRealTimers()
})
