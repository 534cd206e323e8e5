/*
 * Mounts a page inside `KeepAlive` and reads the frames it causes as it's hidden and shown again.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, h, KeepAlive, nextTick, ref } from 'vue'
import { appStream } from './appStream'
import { useStatsChannel } from './useStatsChannel'

afterEach(() => vi.useRealTimers())

it('listens only while its page can be seen, and asks for the past each time', async () => {
  vi.useFakeTimers()
  const send = vi.spyOn(appStream.stream, 'send')
  // Messages within a channel go by their inner type, other frames by their own.
  const sent = () => send.mock.calls.splice(0).map(([text]) => JSON.parse(text)).map(({ type, body }) => body.type ?? type)
  const Page = defineComponent(() => {
    useStatsChannel('queueStats', 100, () => {}, () => {})
    return () => h('p')
  })
  const isShown = ref(true)
  mount(() => h(KeepAlive, () => isShown.value ? h(Page) : undefined))
  // Mounting and activation both call `join`; the second call finds a connection and does nothing.
  expect(sent()).toEqual(['connect', 'requestLog'])
  isShown.value = false
  await nextTick()
  // Outlasts the three seconds of grace for a shared channel.
  vi.advanceTimersByTime(5000)
  expect(sent()).toEqual(['disconnect'])
  isShown.value = true
  await nextTick()
  expect(sent()).toEqual(['connect', 'requestLog'])
})
