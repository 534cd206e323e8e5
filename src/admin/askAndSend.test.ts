/*
 * Checks that askAndSend remembers a refused text, with the dialog replaced by a mock whose
 * default shows what was offered.
 */
import { expect, it, vi } from 'vitest'
import { askText } from '@/core/popups/dialogs'
import { askAndSend } from './askAndSend'

vi.mock('@/core/popups/dialogs', () => ({ askText: vi.fn() }))

it('offers again what was refused, until it\'s taken', async () => {
  const send = vi.fn().mockRejectedValueOnce(new Error('refused')).mockResolvedValue(undefined)
  const ask = askAndSend({ title: 'Relay' }, send)
  const offered = async () => {
    vi.mocked(askText).mockResolvedValueOnce({ canceled: false, result: 'https://relay.example' })
    await ask()
    return vi.mocked(askText).mock.lastCall![0].default
  }
  // The first sending fails, so the second question offers its text; that one succeeds, so the
  // third starts empty.
  expect([await offered(), await offered(), await offered()]).toEqual(['', 'https://relay.example', ''])
})
