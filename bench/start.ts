import type { Bench, Measure } from './bench'
import { inTurn, timeOfNotes } from './bench'
import { useEmoji } from './picker'

const runs = 7

/** What the browser fetches before the first note stands there; the notes' own pictures follow them. */
export const weight: Measure = async (bench) => {
  const opened = await bench.open('/')
  await timeOfNotes(opened, 10)
  const fetched = await opened.page.evaluate(() => (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
    .filter(({ startTime, transferSize }) => startTime <= (globalThis as any).firstInserted && transferSize > 0)
    .map(({ name, encodedBodySize }) => ({ name, bytes: encodedBodySize })))
  await opened.close()
  const kilobytes = (ending: RegExp) =>
    fetched.filter(({ name }) => ending.test(new URL(name).pathname)).reduce((sum, { bytes }) => sum + bytes, 0) / 1000
  return [
    { what: 'Script before the first note', client: kilobytes(/\.js$/), unit: 'KB', most: 140 },
    { what: 'Style sheets before the first note', client: kilobytes(/\.css$/), unit: 'KB', most: 30 },
    { what: 'Fonts before the first note', client: kilobytes(/\.woff2$/), unit: 'KB', most: 25 },
    { what: 'Requests before the first note', client: fetched.length + 1, unit: '', most: 15 },
  ]
}

export const start: Measure = async bench => [
  { what: 'Navigation to ten notes', ...await startWith(bench, 1), unit: 'ms', most: 4 },
  { what: 'Navigation to ten notes, slow processor', ...await startWith(bench, 4), unit: 'ms', most: 5 },
  { what: 'Second visit ÷ first visit', ...await visitAgain(bench), unit: 'ms', most: 1 },
]

function startWith(bench: Bench, slowdown: number) {
  const timeTo = (path: string) => async () => {
    const opened = await bench.open(path, { slowdown })
    const time = await timeOfNotes(opened, 10)
    await opened.close()
    return time
  }
  return inTurn(runs, timeTo('/'), timeTo('/bare.html'))
}

async function visitAgain(bench: Bench) {
  const first: number[] = []
  return inTurn(runs, async () => {
    const visit = await bench.open('/')
    first.push(await timeOfNotes(visit, 10))
    await visit.page.waitForLoadState('networkidle')
    const second = await bench.open('/', { from: visit })
    const time = await timeOfNotes(second, 10)
    await visit.close()
    return time
  }, async () => first.at(-1)!)
}

/** The start of somebody who has been here before, whose browser keeps the instance's emoji. */
export const manyEmoji: Measure = async (bench) => {
  const timeWith = (count: number) => async () => {
    const restore = useEmoji(bench, count)
    const visit = await bench.open('/')
    await timeOfNotes(visit, 10)
    await visit.page.waitForFunction(count => JSON.parse(localStorage.instance).emojis.length === count, count)
    const next = await bench.open('/', { from: visit })
    const time = await timeOfNotes(next, 10)
    await visit.close()
    restore()
    return time
  }
  return [{ what: 'Start with 10,000 custom emoji ÷ with 10', ...await inTurn(runs, timeWith(10_000), timeWith(10)), unit: 'ms', most: 1.3 }]
}
