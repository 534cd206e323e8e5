/*
 * Tests the age shown for a story, the direction of a swipe and the end of a story, mostly right
 * at the limits where the answer changes.
 */
import { beforeAll, expect, it } from 'vitest'
import { loadLanguage } from '@/locales/i18n'
import { QuibsService } from './QuibsService'
import { storyTime } from './storyTime'
import { swipeOf } from './swipe'

// The expected 'Just now' and '1h' are texts of this language.
beforeAll(() => loadLanguage('en-US'))

it('tells when a story was posted', () => {
  const posted = '2026-05-01T12:00:00Z'
  const after = (minutes: number) => storyTime(posted, Date.parse(posted) + minutes * 60_000)
  expect([after(59), after(60), after(24 * 60 - 1), after(24 * 60)])
    .toEqual(['Just now', '1h', '23h', new Date(posted).toLocaleDateString()])
})

// A swipe has to go more than 50 sideways and further sideways than down: 60 by 80 fails the
// second rule.
it.each([
  [51, 0, 'previous'],
  [-51, 10, 'next'],
  [50, 0, undefined],
  [60, 80, undefined],
  [0, 0, undefined],
])('a finger that went %i right and %i down leads to: %s', (x, y, target) => {
  expect(swipeOf({ x: 0, y: 0 }, { x, y })).toBe(target)
})

it('lets a story end at its very moment, and never before now', () => {
  const at = (ms: number) => ({ expiresAt: new Date(Date.now() + ms).toISOString() })
  expect([QuibsService.isExpired(at(0)), QuibsService.getTimeUntilExpiry(at(-3_600_000))]).toEqual([true, 0])
  expect(QuibsService.isExpired(at(60_000))).toBe(false)
})
