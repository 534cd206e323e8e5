/*
 * Times typing in the post form while localStorage holds many drafts or none. Each side opens its
 * own page, stores the drafts, and only then opens the form.
 */
import type { Bench, Measure } from './bench'
import { busyTime, inTurn, timeOfNotes } from './bench'

const letters = 100

/** What a letter in the post form costs, its draft included, with many stored drafts and with none. */
export const typing: Measure = async (bench) => {
  const { client, yardstick } = await inTurn(3, () => timeWith(bench, 200), () => timeWith(bench, 0))
  return [{ what: 'A letter in the post form with 200 drafts ÷ with none', client, yardstick, unit: 'ms', most: 1.5 }]
}

async function timeWith(bench: Bench, count: number): Promise<number> {
  const opened = await bench.open('/')
  await timeOfNotes(opened, 10)
  await opened.page.evaluate((count) => {
    // A draft has 1,300 characters of text, so 200 of them hold 260,000.
    const data = { text: 'A long text. '.repeat(100), useCw: false, cw: null, visibility: 'public', localOnly: false, files: [], poll: null }
    const drafts = Array.from({ length: count }, (_, index) => [`reply:n${index}`, { updatedAt: new Date(), data }])
    localStorage.setItem(`drafts:${JSON.parse(localStorage.getItem('account')!).id}`, JSON.stringify(Object.fromEntries(drafts)))
  }, count)
  await opened.page.getByRole('button', { name: 'Pruff' }).first().click()
  const field = opened.page.getByRole('dialog').locator('textarea')
  // Typed before the clock starts, so that the work of the first letters isn't counted.
  await field.pressSequentially('Begin ')

  // Five characters, the space included, 20 times over make the 100 by which the time is divided.
  const time = await busyTime(opened, () => field.pressSequentially('abcd '.repeat(letters / 5), { delay: 30 }))
  await opened.close()
  return time / letters
}
