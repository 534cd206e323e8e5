/*
 * Times settings pages, and a timeline under heavy settings, each against a lighter or bare
 * counterpart. Four of the five measures hand both sides to inTurn; the one for backups takes both
 * times within a single page, since its yardstick parses the very answer the page has just read.
 * What a side needs in the registry, localStorage or the database is written before the page load
 * that reads it.
 */
import type { Locator } from '@playwright/test'
import type { Bench, Measure, OpenPage } from './bench'
import { newId } from '../instance/ids'
import { busyTime, inTurn, median, timeOfNotes, timeToLetters } from './bench'
import { loadNotes, openTimeline } from './list'

/** What a reader keeps with the account, also from other devices. */
const keep = ({ instance }: Bench, scope: string[], key: string, value: unknown) => instance.act('reader', 'i/registry/set', { scope, key, value })

export const wordMutes: Measure = async (bench) => {
  // Odd places hold patterns and even ones pairs of words: 1 gives /spoiler ?1$/i, 2 gives
  // ['spoiler', 'end2']. The words in bench/seeds.ts include no "spoiler", so a note made of them
  // matches none of the rules.
  const rules = Array.from({ length: 200 }, (_, index) => index % 2 ? `/spoiler ?${index}$/i` : ['spoiler', `end${index}`])
  const timeWith = async (mutedWords: unknown[]) => {
    // The empty list has to be written too, or the account would still hold the 200 rules of the
    // other side.
    await keep(bench, ['client', 'base'], 'mutedWords', mutedWords)
    // The first visit learns the rules, the second begins with them.
    const first = await openTimeline(bench)
    const opened = await bench.open('/', { from: first })
    // Ten notes must stand there first, so that the start of the page stays out of the busy time.
    await timeOfNotes(opened, 10)
    const time = await busyTime(opened, () => loadNotes(opened, 100))
    await first.page.context().close()
    return time
  }
  const times = await inTurn(5, () => timeWith(rules), () => timeWith([]))
  return [{ what: '100 notes with 200 muted words ÷ with none', ...times, unit: 'ms', most: 1.2 }]
}

/** From key to letter, in the fields that build a profile's style and in a bare one beside them. */
export const styleBuilder: Measure = async (bench) => {
  const opened = await bench.open('/settings/css-editor')
  const { page } = opened
  await page.getByRole('tab', { name: 'Custom' }).click()
  const field = page.getByRole('textbox', { name: 'Avatar border' })
  // The bare input stands in the same main element, so both fields share the page and its style
  // sheets, and differ in what the builder does at a letter.
  await field.evaluate(field => field.closest('main')!.append(Object.assign(document.createElement('input'), { id: 'bare' })))
  const timeOf = (field: Locator) => timeToLetters(field, '3px solid rebeccapurple')
  const times = await inTurn(5, () => timeOf(field), () => timeOf(page.locator('#bare')))
  await opened.close()
  return [{ what: 'From key to letter in the style builder ÷ bare', ...times, unit: 'ms', most: 1.5 }]
}

export const sliders: Measure = async (bench) => {
  const { id } = await bench.instance.act('reader', 'i', {})
  const props = { url: '', refreshIntervalSec: 120, display: 'marquee', marqueeDuration: 100, marqueeReverse: false }
  const timeWith = async (count: number) => {
    const opened = await bench.open('/settings/statusbar')
    const { page } = opened
    const statusbars = Array.from({ length: count }, (_, index) => ({ id: `b${index}`, type: 'rss', name: `Bar ${index}`, size: 'medium', props }))
    // The key contains the account's id, which is why that is asked for first. The page has
    // already started without these bars, so it must load again to begin with them.
    await page.evaluate(([key, text]) => localStorage.setItem(key!, text!), [`panvex::base::${id}`, JSON.stringify({ statusbars })])
    await page.reload()
    // The list is read by all(), which doesn't wait for anything, so a bar has to be there before
    // it.
    await page.getByRole('main').getByRole('button', { name: /^rss/ }).last().waitFor()
    for (const bar of await page.getByRole('main').getByRole('button', { name: /^rss/ }).all())
      await bar.click()
    const time = await busyTime(opened, () => drag(opened), 'ScriptDuration')
    await opened.close()
    return time
  }
  const times = await inTurn(5, () => timeWith(5), () => timeWith(1))
  return [{ what: 'Dragging a slider with five status bars ÷ with one', ...times, unit: 'ms', most: 2 }]
}

async function drag({ page }: OpenPage): Promise<void> {
  // Scrolling comes before measuring, because the rectangle and the mouse both count from the edge
  // of the viewport.
  const { x, y } = await page.getByRole('slider').first().evaluate((thumb) => {
    thumb.scrollIntoView({ block: 'center' })
    const { x, y } = thumb.getBoundingClientRect()
    return { x: x + 10, y: y + 10 }
  })
  await page.mouse.move(x, y)
  await page.mouse.down()
  // Steps of one pixel to the left: from x to x - 99, so the slider gets many small moves instead
  // of one jump.
  for (let step = 0; step < 100; step++)
    await page.mouse.move(x - step, y)
  await page.mouse.up()
}

/** From the answer to the list, against no more than reading that answer. */
export const backups: Measure = async (bench) => {
  // A widget takes about 125 characters as JSON, so a backup has about 250,000 and the 20 together
  // about five million.
  const settings = { hot: { widgets: Array.from({ length: 2000 }, (_, index) => ({ name: 'memo', id: `w${index}`, place: 'right', data: { text: 'A note to myself, and another. '.repeat(2) } })) } }
  for (let index = 0; index < 20; index++)
    await keep(bench, ['clientPreferencesProfiles'], `b${index}`, { name: `Backup ${index}`, createdAt: new Date().toISOString(), updatedAt: null, orvaneVersion: '1', host: 'x', settings })
  const opened = await bench.open('/settings/general')
  const runs: { client: number, yardstick: number }[] = []
  for (let run = 0; run < 7; run++) {
    await opened.page.goto('/settings/general')
    await opened.page.getByRole('switch').first().waitFor()
    runs.push(await opened.page.evaluate(async () => {
      const { text: read } = Response.prototype
      let answer = ''
      let start = 0
      // Starts the clock once a text of more than a million characters has been read, which leaves
      // the download out and passes over small answers. It relies on the page reading that answer
      // with text().
      Response.prototype.text = async function () {
        const text = await read.call(this)
        if (text.length > 1_000_000) {
          answer = text
          start = performance.now()
        }
        return text
      }
      // The link has to be followed within the document, since the replaced method and this
      // waiting function live in it.
      document.querySelector<HTMLElement>('a[href="/settings/preferences-backups"]')!.click()
      // Backup 19 is the last of the 20 that were stored. A timeout instead of a frame looks again
      // sooner, without rounding the time up to the next frame.
      while (!document.querySelector('main')!.textContent!.includes('Backup 19'))
        await new Promise(resolve => setTimeout(resolve))
      const client = performance.now() - start
      Response.prototype.text = read
      const parsing = performance.now()
      JSON.parse(answer)
      return { client, yardstick: performance.now() - parsing }
    }))
  }
  await opened.close()
  return [{ what: '20 large backups from their answer to the list ÷ JSON', client: median(runs.map(run => run.client)), yardstick: median(runs.map(run => run.yardstick)), unit: 'ms', most: 3 }]
}

export const decorations: Measure = async (bench) => {
  const { db } = bench.instance.world
  const timeWith = async (count: number) => {
    // Emptied first, so that a round has exactly its own number and nothing from the round before.
    db.decorations.deleteWhere(() => true)
    for (let index = 0; index < count; index++)
      db.decorations.add({ id: newId(), name: `Hat ${index}`, url: '/sample/decorations/crown.svg', category: `Group ${index % 10}` })
    const opened = await bench.open('/settings/decorations')
    const time = await opened.page.evaluate(async () => {
      // Both sizes fill groups 0 to 9, with 50 or 5 decorations in each, so the same text marks
      // the end for both. The time returned counts from the navigation.
      while (!document.querySelector('main')?.textContent?.includes('Group 9'))
        await new Promise(requestAnimationFrame)
      return performance.now()
    })
    await opened.close()
    return time
  }
  const times = await inTurn(7, () => timeWith(500), () => timeWith(50))
  return [{ what: 'The page of 500 decorations ÷ of 50', ...times, unit: 'ms', most: 1.5 }]
}
