/*
 * Times the same switch of colours twice on one page, first with few notes and then with many more
 * loaded, so the order of the steps matters.
 */
import type { Measure, OpenPage } from './bench'
import { busyTime, median } from './bench'
import { loadNotes, openTimeline } from './list'

/** Switching to dark mode, with the second in which the new colours fade in. */
export const themeChange: Measure = async (bench) => {
  const opened = await openTimeline(bench)
  await loadNotes(opened, 30)
  const withFew = await timeOfChange(opened)
  await loadNotes(opened, 300)
  const withMany = await timeOfChange(opened)
  await opened.close()
  return [{ what: 'A change of theme with 300 notes ÷ with 30', client: withMany, yardstick: withFew, unit: 'ms', most: 10 }]
}

async function timeOfChange(opened: OpenPage): Promise<number> {
  const times: number[] = []
  // The schemes alternate, so each step is a real change. Ending in light lets the next call begin
  // with dark again.
  for (const colorScheme of ['dark', 'light', 'dark', 'light', 'dark', 'light'] as const) {
    times.push(await busyTime(opened, async () => {
      await opened.page.emulateMedia({ colorScheme })
      await opened.page.waitForTimeout(1300)
    }))
  }
  return median(times)
}
