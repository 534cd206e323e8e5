/*
 * Weighs what a visitor fetches before the first note, and times how soon notes stand there. The
 * sizes come from the browser's own resource entries, cut off at the moment the first note was
 * inserted; the script among them also feeds the yardstick page that loads the same files without
 * the app. The times come from inTurn, whose two sides are functions that set up and close their
 * own visits.
 */
import type { Bench, Measure } from './bench'
import { existsSync, readdirSync, statSync } from 'node:fs'
import { inTurn, timeOfNotes } from './bench'
import { useEmoji } from './picker'

const runs = 7

/** What the browser fetches before the first note stands there; the notes' own pictures follow them. */
async function fetchedBeforeNotes(bench: Bench, language?: string) {
  const opened = await bench.open('/', { language })
  await timeOfNotes(opened, 10)
  // A transfer size of 0 means that nothing came over the network, as with a file from the cache.
  // The encoded size is the compressed one, the decoded size what the browser has to work through.
  const fetched = await opened.page.evaluate(() => (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
    .filter(({ startTime, transferSize }) => startTime <= (globalThis as any).firstInserted && transferSize > 0)
    .map(({ name, encodedBodySize, decodedBodySize }) => ({ path: new URL(name).pathname, bytes: encodedBodySize, unpacked: decodedBodySize })))
  await opened.close()
  return fetched
}

/** Nobody fetches these besides the English one. */
const isOtherCatalogue = (file: string) => existsSync(`src/locales/${file.slice(0, -'-12345678.js'.length)}.ts`) && !file.startsWith('en-US')

const isScript = ({ path }: { path: string }) => path.endsWith('.js')

export const weight: Measure = async (bench) => {
  const fetched = await fetchedBeforeNotes(bench)
  const inGerman = await fetchedBeforeNotes(bench, 'de')
  const kilobytes = (ending: RegExp, files = fetched) =>
    files.filter(({ path }) => ending.test(path)).reduce((sum, { bytes }) => sum + bytes, 0) / 1000
  // Sizes on disk are unpacked, so they are compared with the unpacked sizes of the fetched
  // scripts, not with the compressed ones.
  const allScripts = readdirSync('.cache/client/assets').filter(file => file.endsWith('.js') && !isOtherCatalogue(file)).reduce((sum, file) => sum + statSync(`.cache/client/assets/${file}`).size, 0)
  // The resource entries leave out the document itself, hence the one added to the requests: 14
  // files make 15, which is just the limit.
  return [
    { what: 'Script before the first note', client: kilobytes(/\.js$/), unit: 'KB', most: 140 },
    { what: 'The same in German ÷ in English', client: kilobytes(/\.js$/, inGerman), yardstick: kilobytes(/\.js$/), unit: 'KB', most: 1.1 },
    {
      what: 'Script before the first note ÷ all script, unpacked',
      client: fetched.filter(isScript).reduce((sum, { unpacked }) => sum + unpacked, 0) / 1000,
      yardstick: allScripts / 1000,
      unit: 'KB',
      most: 0.25,
    },
    { what: 'Style sheets before the first note', client: kilobytes(/\.css$/), unit: 'KB', most: 30 },
    { what: 'Fonts before the first note', client: kilobytes(/\.woff2$/), unit: 'KB', most: 25 },
    { what: 'Requests before the first note', client: fetched.length + 1, unit: '', most: 15 },
  ]
}

/**
 * The awaits inside the list run one after another, so no measure competes with another for the
 * processor.
 */
export const start: Measure = async bench => [
  { what: 'Navigation to ten notes', ...await startWith(bench, 1), unit: 'ms', most: 4 },
  { what: 'The same ÷ a page that also fetches the scripts', ...await startWith(bench, 1, await pageWithScripts(bench)), unit: 'ms', most: 3 },
  { what: 'Navigation to ten notes, slow processor', ...await startWith(bench, 4), unit: 'ms', most: 5 },
  { what: 'Navigation to ten notes in German ÷ in English', ...await inTurn(runs, timeToNotes(bench, '/', { language: 'de' }), timeToNotes(bench, '/')), unit: 'ms', most: 1.1 },
  { what: 'Second visit ÷ first visit', ...await visitAgain(bench), unit: 'ms', most: 1 },
]

async function pageWithScripts(bench: Bench): Promise<string> {
  const scripts = (await fetchedBeforeNotes(bench)).filter(isScript)
  // Pairs instead of an object, because the name repeats: two files give script=…&script=…, where
  // an object would keep just the last.
  return `/bare.html?${new URLSearchParams(scripts.map(({ path }) => ['script', path]))}`
}

/**
 * The slowdown applies to both sides, so a slower processor alone doesn't change what is compared.
 */
function startWith(bench: Bench, slowdown: number, yardstick = '/bare.html') {
  return inTurn(runs, timeToNotes(bench, '/', { slowdown }), timeToNotes(bench, yardstick, { slowdown }))
}

/**
 * Gives a function and not a time, so that inTurn can call it for each run, with a new visitor who
 * has nothing cached from the run before.
 */
function timeToNotes(bench: Bench, path: string, { slowdown, language }: { slowdown?: number, language?: string } = {}) {
  return async () => {
    const visitor = await bench.newVisitor(language)
    const time = await visitor.timeToNotes(path, { slowdown })
    await visitor.close()
    return time
  }
}

/**
 * The client side makes both visits and puts the first one's time aside; the yardstick merely
 * picks up the latest. This holds only while the client side runs first in each turn, as otherwise
 * the list would be empty or one run behind.
 */
async function visitAgain(bench: Bench) {
  const first: number[] = []
  return inTurn(runs, async () => {
    const visitor = await bench.newVisitor()
    first.push(await visitor.timeToNotes('/', { staysFor: 500 }))
    const second = await visitor.timeToNotes('/')
    await visitor.close()
    return second
  }, async () => first.at(-1)!)
}

/** The start of somebody who has been here before, whose browser keeps the instance's emoji. */
export const manyEmoji: Measure = async (bench) => {
  const timeWith = (count: number) => async () => {
    const restore = useEmoji(bench, count)
    const visit = await bench.open('/')
    await timeOfNotes(visit, 10)
    // The emoji must have reached localStorage before the next visit takes over from this one, or
    // that visit would start without them and have to fetch them.
    await visit.page.waitForFunction(count => JSON.parse(localStorage.instance).emojis.length === count, count)
    const next = await bench.open('/', { from: visit })
    const time = await timeOfNotes(next, 10)
    // The emoji are put back only after the timed visit, which still needs them.
    await visit.close()
    restore()
    return time
  }
  return [{ what: 'Start with 10,000 custom emoji ÷ with 10', ...await inTurn(runs, timeWith(10_000), timeWith(10)), unit: 'ms', most: 1.3 }]
}
