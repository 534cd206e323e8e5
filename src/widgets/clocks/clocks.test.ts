import { beforeAll, expect, it, vi } from 'vitest'
import { createApp, h, useTemplateRef } from 'vue'
import { loadLanguage } from '@/locales/i18n'
import { calendarLeaf } from './calendar'
import { timeAt, zoneOf } from './timeZones'
import { useTicks } from './useTicks'

/**
 * Hoisted, because the mock's factory runs before this module's own constants exist. Once the app
 * is mounted, `tell` is the callback that the observer was given.
 */
const sight = vi.hoisted(() => ({ tell: (_isInView: boolean) => {} }))
vi.mock('@/core/input/elementObservers', () => ({
  onSight: (_element: Element, callback: typeof sight.tell) => {
    sight.tell = callback
    return () => {}
  },
}))

beforeAll(() => loadLanguage('en-US'))

it.each([
  ['america/phoenix', 'MST', '-07:00'],
  ['australia/darwin', 'ACST', '+09:30'],
  ['america/mexico_city', 'CST', '-06:00'],
  ['mars/olympus', '?', '+00:00'],
])('a clock in %s is labelled %s and %s', (name, abbrev, offsetText) => {
  expect(zoneOf(name)).toMatchObject({ abbrev, offsetText })
})

it('the device\'s own zone keeps its offset, known or not', () => {
  // The browser counts minutes west of UTC, so -345 has to come out as 345 east.
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-345)
  expect(zoneOf(null)).toMatchObject({ offset: 345, offsetText: '+05:45' })
  expect(timeAt(345, Date.UTC(2027, 0, 1, 23)).toISOString()).toBe('2027-01-02T04:45:00.000Z')
})

it('a calendar knows weekends, New Year, and how much has passed', () => {
  expect(calendarLeaf(new Date(2027, 0, 1, 12))).toMatchObject({ month: 1, weekday: 'Friday', isHoliday: false, isNewYear: true, dayPassed: 50 })
  const leaf = calendarLeaf(new Date(2026, 1, 15))
  // 14 of February's 28 days are over when the 15th begins.
  expect(leaf).toMatchObject({ weekday: 'Sunday', isHoliday: true, isNewYear: false, monthPassed: 50 })
  expect(leaf.yearPassed).toBeCloseTo(45 / 365 * 100, 1)
})

it('a clock ticks on the second, and rests while nobody sees it', async () => {
  vi.useFakeTimers({ now: 700 })
  const tick = vi.fn()
  const app = createApp({ setup: () => useTicks(useTemplateRef<Element>('clock'), tick), render: () => h('p', { ref: 'clock' }) })
  app.mount(document.createElement('div'))
  const ticksIn = async (time: number) => {
    tick.mockClear()
    await vi.advanceTimersByTimeAsync(time)
    return tick.mock.calls.length
  }
  expect(await ticksIn(3000)).toBe(0)
  sight.tell(true)
  // The time is 3700 here: one tick comes at once, the next at 4000.
  expect(await ticksIn(300)).toBe(2)
  expect(await ticksIn(2000)).toBe(2)
  sight.tell(false)
  expect(await ticksIn(3000)).toBe(0)
  sight.tell(true)
  // Unmounting while in sight has to stop the timer too.
  app.unmount()
  expect(await ticksIn(3000)).toBe(0)
  vi.useRealTimers()
})
