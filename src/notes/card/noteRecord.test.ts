/*
 * Pins down when a record counts as a pure echo, and when a note in a list is long enough to be
 * cut.
 */
import { describe, expect, it } from 'vitest'
import { noteFixture } from './noteFixture'
import { isLongNote, isPureRenote, shownNote } from './noteRecord'

const original = noteFixture({ id: 'original', text: 'Hello' })
const poll = { multiple: false, expiresAt: null, choices: [] }

describe('what a view shows', () => {
  it.each([
    ['an echo', {}, 'original'],
    ['a quote', { text: 'Look!' }, 'outer'],
    ['a quote with an empty text', { text: '' }, 'outer'],
    ['a quote with a file alone', { fileIds: ['f'] }, 'outer'],
    ['a quote with a poll alone', { poll }, 'outer'],
  ])('of %s', (_, fields, shownId) => {
    // Each row adds one thing to the same echo; any of them, even an empty text, makes the outer
    // note the one shown.
    const note = noteFixture({ id: 'outer', renoteId: 'original', renote: original, ...fields })
    expect(shownNote(note).id).toBe(shownId)
    expect(isPureRenote(note)).toBe(shownId === 'original')
  })
})

// Both limits are exclusive: 500 characters pass and 501 don't. Length counts code units, so 251
// emoji make 502. Eight line breaks give 9 lines, nine give 10. Behind a warning only the 20,000
// limit counts.
it.each([
  ['500 characters', { text: 'x'.repeat(500) }, false],
  ['501 characters', { text: 'x'.repeat(501) }, true],
  ['251 emoji of two code units', { text: '😀'.repeat(251) }, true],
  ['9 lines', { text: 'x\n'.repeat(8) }, false],
  ['10 lines', { text: 'x\n'.repeat(9) }, true],
  ['10 lines behind an empty warning', { text: 'x\n'.repeat(9), cw: '' }, false],
  ['20,001 characters behind a warning', { text: 'x'.repeat(20_001), cw: 'Long' }, true],
])('a text of %s is long: %s', (_, fields, isLong) => {
  expect(isLongNote(noteFixture(fields))).toBe(isLong)
})
