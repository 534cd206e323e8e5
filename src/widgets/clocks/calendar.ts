import { i18n } from '@/locales/i18n'

const weekdays = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const

/** What a calendar's leaf says, with how much of the day, the month and the year has passed, in percent. */
export function calendarLeaf(now: Date) {
  const [year, month, day, weekday] = [now.getFullYear(), now.getMonth(), now.getDate(), now.getDay()]
  const passed = (from: Date, length: number) => (now.getTime() - from.getTime()) / length * 100
  const between = (from: Date, to: Date) => passed(from, to.getTime() - from.getTime())
  return {
    year,
    month: month + 1,
    day,
    weekday: i18n.ts._weekday[weekdays[weekday]!],
    isHoliday: weekday === 0 || weekday === 6,
    isNewYear: month === 0 && day === 1,
    dayPassed: passed(new Date(year, month, day), 86_400_000),
    monthPassed: between(new Date(year, month, 1), new Date(year, month + 1, 1)),
    yearPassed: between(new Date(year, 0, 1), new Date(year + 1, 0, 1)),
  }
}
