/*
 * Mounts the menu with made-up entries and checks what a user would notice: the text of its rows,
 * and what clicks and keys set off. Both tests build their menu through one helper, which reads
 * the rows anew at each call, so that they can be compared before and after a late entry arrives.
 */
import type { MenuItem } from '@/core/popups/menuItem'
import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { loadLanguage } from '@/locales/i18n'
import OvMenu from './OvMenu.vue'

beforeAll(() => loadLanguage('en-US'))

function rowsOf(items: MenuItem[]) {
  const menu = mount(OvMenu, { props: { items } })
  const rows = () => Array.from(menu.get('[role=menu]').element.children, row => row.getAttribute('role') === 'separator' ? '---' : row.textContent?.trim())
  return { menu, rows }
}

it('shows what its caller gives: dividers, nothing for what is absent, and late entries in their place', async () => {
  // A promise runs its executor at once, so this placeholder is replaced before `arrive` is
  // called. The test then decides when the entry comes.
  let arrive = (_: MenuItem & object | null) => {}
  const late = new Promise<any>(resolve => arrive = resolve)
  const { rows } = rowsOf([{ text: 'One', action() {} }, undefined, null, late, Promise.resolve(null), { text: 'Two', action() {} }])
  await flushPromises()
  // `undefined` leaves no row, while `null` is a divider, also when a promise brings it. The
  // pending entry holds its place with dots.
  expect(rows()).toEqual(['One', '---', '...', '---', 'Two'])
  arrive({ text: 'Late', action() {} })
  await flushPromises()
  expect(rows()).toEqual(['One', '---', 'Late', '---', 'Two'])
  expect(rowsOf([undefined]).rows()).toEqual(['None'])
})

it('closes with what was chosen, stays for switches, and offers neither the present choice nor unsafe links', async () => {
  const chosen = vi.fn()
  const flag = ref(false)
  const { menu } = rowsOf([
    { text: 'Do', action: chosen },
    { text: 'Present', active: true, action: chosen },
    { type: 'switch', text: 'Flag', ref: flag },
    { type: 'a', text: 'Unsafe', href: 'javascript:alert(1)' },
  ])
  const [button, present, flagRow, unsafe] = menu.get('[role=menu]').findAll(':scope > *')
  await present!.trigger('click')
  await flagRow!.trigger('keydown', { key: 'Enter' })
  expect(flag.value).toBe(true)
  expect(unsafe!.element.tagName).toBe('SPAN')
  // Has to come before the click below, as emitted events add up.
  expect(menu.emitted('close')).toBeUndefined()
  await button!.trigger('click')
  // Two entries share this mock, so a single call also shows that the click on the present choice
  // did nothing.
  expect(chosen).toHaveBeenCalledTimes(1)
  expect(menu.emitted('close')).toEqual([[true]])
})
