/*
 * Mounts a poll with one choice, once open to votes and once read-only, and checks the text, the
 * status and whether a click asks for confirmation.
 */
import type { Note } from '@/core/api/records/note'
import { mount } from '@vue/test-utils'
import { beforeAll, expect, it, vi } from 'vitest'
import { askConfirm } from '@/core/popups/dialogs'
import { loadLanguage } from '@/locales/i18n'
import OvPoll from './OvPoll.vue'

// Passes the action through, so that a click needs no account.
vi.mock('@/core/account/whenSignedIn', () => ({ whenSignedIn: <T>(action: T) => action }))
// The confirmation is always declined, so the test ends at the question.
vi.mock('@/core/popups/dialogs', () => ({ askConfirm: vi.fn(async () => ({ canceled: true })), showError: vi.fn() }))

beforeAll(() => loadLanguage('en-US'))

it.each([[false, 'Tea', 1], [true, 'Tea(2 votes)', 0]])('takes votes and says how it stands, unless it is only to be read (%s)', async (readOnly, choice, asked) => {
  // Both rows share this mock, and calls from the first would be counted in the second.
  vi.mocked(askConfirm).mockClear()
  const note = { id: 'n1', poll: { multiple: false, expiresAt: null, choices: [{ text: 'Tea', votes: 2, isVoted: false }] } }
  const wrapper = mount(OvPoll, { props: { note: note as never as Note, readOnly } })
  // Removes the space before the bracket, whose presence depends on the markup.
  expect(wrapper.get('li').text().replace(/\s*\(/, '(')).toBe(choice)
  expect(wrapper.find('.status').exists()).toBe(!readOnly)
  await wrapper.get('li button').trigger('click')
  expect(askConfirm).toHaveBeenCalledTimes(asked)
})
