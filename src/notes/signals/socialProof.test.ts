/*
 * Checks the badge against notes of a chosen age, made relative to the current time.
 */
import { expect, it } from 'vitest'
import { noteFixture } from '../card/noteFixture'
import { socialProofOf } from './socialProof'

const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString()

// Five in all: the first minute counts as 0.1 hours and gives 50 per hour, then 10, 3.3 and 2.5,
// where more than 3 is needed.
it.each([
  [1, 'trending'],
  [30, 'trending'],
  [90, 'engagement'],
  [120, undefined],
])('judges four reactions and a reply after %i minutes', (minutes, type) => {
  const note = noteFixture({ reactions: { '👍': 3, ':a@.:': 1 }, repliesCount: 1, renoteCount: 0, createdAt: minutesAgo(minutes) })
  expect(socialProofOf(note)?.type).toBe(type)
})

it('gives no badge for fewer than five', () => {
  // The rate of 40 per hour would do, but the count is too low.
  expect(socialProofOf(noteFixture({ reactions: { '👍': 4 }, repliesCount: 0, renoteCount: 0, createdAt: minutesAgo(1) }))).toBeUndefined()
})
