/*
 * Checks the one-line summary: a warning goes before the text, markup is dropped, and file and
 * poll notes follow.
 */
import { beforeAll, expect, it } from 'vitest'
import { loadLanguage } from '@/locales/i18n'
import { noteFixture } from './noteFixture'
import { getNoteSummary } from './noteSummary'

beforeAll(() => loadLanguage('en-US'))

/**
 * Only the number of files is read, so an empty object will do.
 */
const file = {} as never
const poll = { multiple: false, expiresAt: null, choices: [] }

// Only the outer ends are trimmed: the space after "Hello" stays and meets the joining one, hence
// two.
it.each([
  ['a text with two files', { text: ' Hello ', files: [file, file] }, 'Hello  (2 file(s))'],
  ['a warning in place of the text', { cw: 'Cake', text: 'Hello', poll }, 'Cake (Poll)'],
  ['an empty warning', { cw: '', text: 'Hello' }, ''],
  ['a text without its markup', { text: '**Now** $[tada *with* :party:] @bob #fun `a*b`' }, 'Now with :party: @bob #fun a*b'],
  ['files alone', { files: [file], poll }, '(1 file(s)) (Poll)'],
])('sums up %s', (_, fields, summary) => {
  expect(getNoteSummary(noteFixture(fields))).toBe(summary)
})
