/*
 * Drives dialogs, menus and popups as a person would: a call opens something, the helpers wait for
 * it in the mounted `CommonOverlay` and press or type, and the test checks what the call's promise
 * gave. The overlay is new for each test, but `popups` and the errors being read are module state
 * that outlives it. Tests that show an error therefore also close it: an entry left behind could
 * swallow a later error with the same words.
 */
import type { VueWrapper } from '@vue/test-utils'
import type { Component } from 'vue'
import type { DialogResult } from './dialogs'
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, ref } from 'vue'
import { loadLanguage } from '@/locales/i18n'
import CommonOverlay from '@/shells/common/CommonOverlay.vue'
import { $store } from '../stores/preferences'
import { askConfirm, askDate, askNumber, askSelect, askText, askYesNo, openPopupMenu, runWithWaitingDialog, showAlert, showError } from './dialogs'
import { openPopup, popups } from './popupLayer'
import '@/app/popups'

let layer: VueWrapper

// A busy machine takes its time to compile the dialogs when they are first opened.
vi.setConfig({ testTimeout: 30_000 })

beforeAll(() => loadLanguage('en-US'))
beforeEach(() => {
  $store.set('animation', false)
  // Test utils replace Vue's transition with a stub by default; `false` keeps the real one.
  layer = mount(CommonOverlay, { attachTo: document.body, global: { stubs: { transition: false } } })
})
afterEach(() => {
  // The list belongs to the module, so the next overlay would draw whatever was left in it.
  popups.value = []
  layer.unmount()
})

/**
 * `get` throws while nothing matches, which makes `waitFor` try again. Its 20 seconds end before
 * the test's 30, so a failure names the selector.
 */
function find(selector: string) {
  return vi.waitFor(() => layer.get(selector), 20_000)
}

/**
 * Waits for any button, then takes the first with exactly this text. With several dialogs open
 * that is the one of the oldest, as the list is drawn oldest first.
 */
async function press(text: string) {
  await find('button')
  await layer.findAll('button').find(button => button.text() === text)!.trigger('click')
}

/**
 * Setting a value counts as touching the field, even with an empty text: that is how '' differs
 * from the null of an untouched one.
 */
async function type(text: string) {
  const field = await find('input')
  await field.setValue(text)
  await field.trigger('keydown', { key: 'Enter', code: 'Enter' })
}

async function escape() {
  await find('[role=dialog]')
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', code: 'Escape' }))
}

const clickBeside = async () => (await find('.background')).trigger('click')
const canceled = { canceled: true }
const answer = (result: unknown) => ({ canceled: false, result })
const items = [{ value: 1, text: 'One' }, { value: 2, text: 'Two' }]

// Each row holds a name, the question, what the person does and the expected answer. "No" gives
// the same as cancelling, never a false result. The date typed as 2024-03-01 is read as midnight
// UTC; the 2 in `Date.UTC` is March, as months count from 0.
it.each<[string, () => Promise<DialogResult<unknown>>, () => Promise<unknown>, unknown]>([
  ['a confirmation', () => askConfirm({ text: 'Sure?' }), () => press('OK'), answer(true)],
  ['a confirmation cancelled', () => askConfirm({ text: 'Sure?' }), () => press('Cancel'), canceled],
  ['a confirmation left with Escape', () => askConfirm({ text: 'Sure?' }), escape, canceled],
  ['a confirmation left with a click beside it', () => askConfirm({ text: 'Sure?' }), clickBeside, canceled],
  ['yes', () => askYesNo({ text: 'Sure?' }), () => press('Yes'), answer(true)],
  ['no', () => askYesNo({ text: 'Sure?' }), () => press('No'), canceled],
  ['a text', () => askText({ title: 'Name' }), () => type('Amy'), answer('Amy')],
  ['an untouched field', () => askText({ title: 'Name' }), () => press('OK'), answer(null)],
  ['an emptied field', () => askText({ title: 'Name', default: 'Amy' }), () => type(''), answer('')],
  ['a number', () => askNumber({ title: 'Height' }), () => type('12.5'), answer(12.5)],
  ['a date', () => askDate({ title: 'When?' }), () => type('2024-03-01'), answer(new Date(Date.UTC(2024, 2, 1)))],
  ['no date', () => askDate({ title: 'When?' }), escape, canceled],
  ['a choice', () => askSelect({ title: 'Which?', items, default: 2 }), () => press('OK'), answer(2)],
])('gives %s', async (_, ask, act, result) => {
  // Not awaited yet: the promise settles only through the act that follows.
  const answered = ask()
  await act()
  expect(await answered).toEqual(result)
  // The answer comes before the dialog is gone, because `dispose` removes it in a later task.
  await vi.waitFor(() => expect(layer.find('[role=dialog]').exists()).toBe(false))
})

it('opens one menu for two presses of a button, though its entries are made anew', async () => {
  const button = document.body.appendChild(document.createElement('button'))
  // The two refs are different objects, so comparing entries would give two menus; the shared
  // `src` element makes them one. The second promise settles when the first menu ends.
  const menus = [1, 2].map(() => openPopupMenu(ref([{ text: 'Copy', action: () => {} }]), button))
  await find('[role=menu]')
  expect(layer.findAll('[role=menu]')).toHaveLength(1)
  await press('Copy')
  await Promise.all(menus)
  button.remove()
})

it('closes all open messages with one press of Escape', async () => {
  const answers = [showAlert({ text: 'One' }), showAlert({ text: 'Two' })]
  await vi.waitFor(() => expect(layer.findAll('[role=dialog]')).toHaveLength(2))
  await escape()
  await Promise.all(answers)
})

it('says why something failed that people wait for, and lets the caller know', async () => {
  const failing = runWithWaitingDialog(Promise.reject(Object.assign(new Error('Too fast'), { id: 'x1' })))
  await expect(failing).rejects.toThrow('Too fast')
  await vi.waitFor(() => expect(layer.text()).toMatch(/Too fast\s*x1/))
  await press('Got it!')
})

it('says once what goes on failing while people read it', async () => {
  const fail = (message: string) => showError(new Error(message))
  const first = fail('Offline')
  await find('[role=dialog]')
  // Errors are grouped by what they say: the second "Offline" joins the dialog being read, "Too
  // fast" gets its own, so three calls show two dialogs.
  const [second, other] = [fail('Offline'), fail('Too fast')]
  await vi.waitFor(() => expect(layer.text()).toContain('Too fast'))
  expect(layer.findAll('[role=dialog]')).toHaveLength(2)
  await escape()
  await Promise.all([first, second, other])
  await vi.waitFor(() => expect(popups.value).toEqual([]))
  // Reading has ended and removed the entry, so the same words are shown anew.
  const again = fail('Offline')
  await press('Got it!')
  await again
})

it('looks whether something got there once people have read just that', async () => {
  const look = vi.fn()
  const lost = showError(new Error('Offline'), {}, look)
  await find('[role=dialog]')
  const other = showError(new Error('Too fast'))
  await vi.waitFor(() => expect(layer.text()).toContain('Too fast'))
  // The last dialog is the later one, "Too fast". Closing it must not call `look`, which was
  // handed over with "Offline".
  await layer.findAll('[role=dialog]').at(-1)!.get('button').trigger('click')
  await other
  expect(look).not.toHaveBeenCalled()
  await press('Got it!')
  await lost
  expect(look).toHaveBeenCalledOnce()
})

it('puts what was opened later on top, whichever code arrives first', async () => {
  const mounted: string[] = []
  const popup = (name: string) => ({ __esModule: true, default: defineComponent(() => {
    mounted.push(name)
    return () => name
  }) })
  // Replaced once the overlay draws the popup and runs its loader, hence the flush before `arrive`
  // is called.
  let arrive = (_: ReturnType<typeof popup>) => {}
  openPopup(() => new Promise<ReturnType<typeof popup>>(resolve => arrive = resolve), {})
  openPopup(() => Promise.resolve(popup('later')), {})
  await flushPromises()
  // Has to come within a second of the start of loading; after that `loadInTurn` lets the later
  // popup go ahead.
  arrive(popup('earlier'))
  await vi.waitFor(() => expect(mounted).toEqual(['earlier', 'later']))
})

it('opens what a double click asks for once', async () => {
  const [first, second, other] = ['Delete this?', 'Delete this?', 'Delete all?'].map(text => askConfirm({ text }))
  await vi.waitFor(() => expect(layer.text()).toContain('Delete all?'))
  expect(layer.findAll('[role=dialog]')).toHaveLength(2)
  await press('OK')
  // The second caller only hears that the dialog has ended, which counts as cancelled. By then
  // that dialog has left the list, so the next "OK" belongs to "Delete all?".
  expect(await Promise.all([first, second])).toEqual([answer(true), canceled])
  await press('OK')
  expect(await other).toEqual(answer(true))
  await vi.waitFor(() => expect(popups.value).toEqual([]))
})

it('opens one popup for two presses also where its code takes long', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const mounted = vi.fn()
  const arrivals: ((code: { __esModule: true, default: Component }) => void)[] = []
  const open = () => openPopup(() => new Promise(resolve => arrivals.push(resolve)), {})
  for (let press = 0; press < 2; press++) {
    open()
    await flushPromises()
    // Goes past the one second for which popups wait for each other, so that only the check for a
    // popup still coming can hold back the second press.
    vi.advanceTimersByTime(2000)
    await flushPromises()
  }
  vi.useRealTimers()
  // Browsers settle equal requests in any order.
  arrivals.toReversed().forEach(arrive => arrive({ __esModule: true, default: defineComponent({ mounted, render: () => null }) }))
  await vi.waitFor(() => expect(mounted).toHaveBeenCalled())
  // The wait ends with the first mount; this gives a second one the chance to show up before the
  // count.
  await flushPromises()
  expect(mounted).toHaveBeenCalledTimes(1)
})

it('says so when the code of a popup can\'t be loaded, and lets whoever waits for its end go on', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // Typed as the real menu's module, so that `openPopup` knows the props and events passed with
  // it.
  const load = vi.fn(() => Promise.reject<typeof import('@/ui/menus/OvPopupMenu.vue')>(new Error('gone')))
  const closed = vi.fn()
  openPopup(load, { items: [] }, { closed })
  await find('[role=alert]')
  // The first failure is retried once; after the second, `closed` is called and the alert opens in
  // the popup's place.
  expect(load).toHaveBeenCalledTimes(2)
  expect(closed).toHaveBeenCalled()
  await press('Close')
  await vi.waitFor(() => expect(popups.value).toEqual([]))
})
