/*
 * Runs the composable in a bare component and feeds its channel by hand, without a server.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h } from 'vue'
import { appStream } from './appStream'
import { useStatsHistory } from './useStatsHistory'

it('keeps the last samples, and takes a log for them unless somebody else asked for it, who wanted less', () => {
  let history!: ReturnType<typeof useStatsHistory<'queueStats'>>
  mount(() => h({
    setup() {
      history = useStatsHistory('queueStats', 2)
      return () => null
    },
  }))
  // Goes straight to the subscriptions, past the socket and the parsing.
  const tell = (type: 'stats' | 'statsLog', body: unknown) => appStream.subscriptions.forEach(subscription => subscription.receive(type, body))
  for (const sample of [1, 2, 3])
    tell('stats', sample)
  expect(history.value).toEqual([2, 3])
  // Shorter than the two samples held, so it's ignored.
  tell('statsLog', [4])
  expect(history.value).toEqual([2, 3])
  tell('statsLog', [6, 5, 4])
  // Cut to the newest two, 6 and 5, then turned round.
  expect(history.value).toEqual([5, 6])
})
