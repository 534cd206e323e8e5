/*
 * Mounts the scratchpad's program several times in one document, each mount standing for a window,
 * to see what passes between them.
 */
import type { Ref } from 'vue'
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent, h } from 'vue'
import { useKeptProgram } from './useKeptProgram'

async function openScratchpad() {
  let code!: Ref<string>
  const page = mount(defineComponent(() => {
    code = useKeptProgram()
    return () => h('p', code.value)
  }))
  // The kept program is read asynchronously after mounting; before that the text is still empty.
  await flushPromises()
  return { code, close: () => page.unmount() }
}

it('begins with a copy of another window\'s program, and stays empty once that is emptied', async () => {
  const first = await openScratchpad()
  first.code.value = 'a long program'
  dispatchEvent(new Event('pagehide'))
  const second = await openScratchpad()
  expect(second.code.value).toBe('a long program')
  // An empty text counts as written: `??` replaces only null and undefined, so the first window's
  // program doesn't come back.
  second.code.value = ''
  second.close()
  const third = await openScratchpad()
  expect([first.code.value, third.code.value]).toEqual(['a long program', ''])
})
