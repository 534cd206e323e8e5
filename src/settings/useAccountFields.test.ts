/*
 * Checks on a real switch that a choice shows at once, and that the switch shows what the server
 * has when the answers are used up. Each case lists the network's answers in the order of the
 * requests: first the one to the change, then, if that failed, those to catching up with the
 * account.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { $i, updateAccount } from '@/core/account/account'
import FormFields from '@/ui/form/FormFields.vue'
import { changeAccountQuietly } from './changeAccount'
import { useAccountFields } from './useAccountFields'

vi.mock('@/core/popups/dialogs', () => ({ tellingFailure: (promise: Promise<unknown>) => promise }))
vi.hoisted(() => {
  localStorage.setItem('account', JSON.stringify({ id: 'amy', token: 'secret' }))
})

const refused = async () => new Response('{"error":{"code":"NO"}}', { status: 400 })
const failing = async () => new Response('Bad gateway', { status: 502 })
const offline = () => Promise.reject(new TypeError('Failed to fetch'))
const accountWith = (isLocked: boolean) => async () => new Response(JSON.stringify({ isLocked }))

it.each([
  ['taken', [accountWith(true)], true],
  ['refused', [refused, accountWith(false)], false],
  ['taken, though its answer was lost', [failing, accountWith(true)], true],
  ['made on a server that answers nothing', [failing, failing], false],
  ['taken, though for a while the server answers nothing', [failing, failing, failing, accountWith(true)], true],
  ['made without a connection', [offline, offline], false],
])('shows what the server has after a choice that was %s', async (_, answers, expected) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.spyOn(console, 'warn').mockReturnValue()
  updateAccount({ isLocked: false })
  // Holds each request back, so that the switch can be looked at while the change is still out.
  let release = () => {}
  const network = vi.fn(async () => {
    await new Promise<void>(resolve => release = resolve)
    return answers.shift()!()
  })
  vi.stubGlobal('fetch', network)
  const Page = defineComponent(() => {
    const values = useAccountFields(() => ({ isLocked: $i!.isLocked }), changeAccountQuietly)
    return () => h(FormFields, { values, fields: { isLocked: { type: 'boolean', label: 'Locked' } } })
  })
  const control = mount(Page).get<HTMLInputElement>('[role=switch]')
  await control.trigger('change')
  expect(control.element.checked).toBe(true)
  // Each round answers one request and then runs the timers, in case the next try waits for one. A
  // case mustn't list more answers than there are requests, or the loop never ends; a request
  // beyond the list just stays open.
  while (answers.length) {
    release()
    await flushPromises()
    vi.runAllTimers()
  }
  expect(control.element.checked).toBe(expected)
})
