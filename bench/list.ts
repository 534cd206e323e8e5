/*
 * Brings a timeline to a given length and measures what that length costs in paging, memory,
 * scrolling and live updates. Measures open a page, grow it through loadItems, time something and
 * close it. Lengths are totals in the list rather than additions, so on a shared page the short
 * list has to be measured before the long one. Live updates are timed inside the page, from a
 * marked message being parsed to the frame after the change it causes.
 */
import type { Page } from '@playwright/test'
import type { Bench, Measure, OpenPage } from './bench'
import { inTurn, median, noteCard, timeOfNotes } from './bench'

const few = 30
const many = 600

/**
 * The list is found by the cards it holds, so one card must be there already; requests count when
 * their address ends in "-timeline".
 */
export const loadNotes = (opened: OpenPage, count: number) => loadItems(opened, count, noteCard, `.list:has(${noteCard})`, '-timeline')

/** Scrolls to the end of the list until it holds so many items; gives the time from each answer to its items. */
export async function loadItems({ page }: OpenPage, count: number, item: string, list: string, endpoint: string): Promise<number[]> {
  return page.evaluate(async ({ count, item, list, endpoint }) => {
    const nextFrame = () => new Promise(requestAnimationFrame)
    const times: number[] = []
    // With 30 items present and 180 asked for, this loads about 150 more. If there are enough
    // already, the result is an empty array.
    while (document.querySelectorAll(item).length < count) {
      const asked = performance.now()
      // Only now and then, so that what is measured is the client's own work.
      const scrolling = setInterval(() => window.scrollTo(0, document.documentElement.scrollHeight), 50)
      // Only direct children of the list are watched, so changes inside an item don't end the
      // wait.
      await new Promise<void>(resolve => new MutationObserver((_, observer) => {
        observer.disconnect()
        resolve()
      }).observe(document.querySelector(list)!, { childList: true }))
      clearInterval(scrolling)
      // The first callback still runs before its frame is painted; by the second, the new items
      // have been through one.
      await nextFrame()
      await nextFrame()
      // Takes the latest matching request. The 50 ms of leeway admit one that set off just before
      // this round; without a match, the round adds no time.
      const answer = performance.getEntriesByType('resource').findLast(entry =>
        entry.name.endsWith(endpoint) && entry.startTime > asked - 50) as PerformanceResourceTiming | undefined
      if (answer)
        times.push(performance.now() - answer.responseEnd)
    }
    return times
  }, { count, item, list, endpoint })
}

export async function openTimeline(bench: Bench, slowdown = 1): Promise<OpenPage> {
  const opened = await bench.open('/', { slowdown })
  await timeOfNotes(opened, 10)
  return opened
}

export const paging: Measure = async (bench) => {
  const early: number[] = []
  const late: number[] = []
  // Once the browser has begun to tidy up its memory, that slows down a whole list.
  for (let run = 0; run < 5; run++) {
    const opened = await openTimeline(bench)
    // The first time, pictures are fetched and code is compiled.
    await loadNotes(opened, few + 150)
    // Back below 30, the same page can grow through the early lengths again, this time with its
    // code and pictures loaded.
    await shortenList(bench, opened)
    await loadNotes(opened, few)
    early.push(median(await loadNotes(opened, few + 150)))
    // Skips ahead untimed to 500, so that the late times cover 500 to 700 notes, centred on 600.
    await loadNotes(opened, many - 100)
    late.push(median(await loadNotes(opened, many + 100)))
    await opened.close()
  }
  return [{ what: `A further page with ${many} notes ÷ with ${few}`, client: median(late), yardstick: median(early), unit: 'ms', most: 1.2 }]
}

/** A live note on top makes a long list let go of its older ones, unless a page is on its way. */
async function shortenList({ instance }: Bench, { page }: OpenPage): Promise<void> {
  // At the top, live notes enter the list at once instead of waiting, and no further page is asked
  // for.
  await page.evaluate(() => window.scrollTo(0, 0))
  // Adds at least one note, then goes on until fewer than 30 cards are left.
  do {
    instance.addNote({ by: 'person1', text: 'a live note' })
    await page.waitForTimeout(200)
  } while (await page.locator(noteCard).count() >= few)
}

export const memory: Measure = async (bench) => {
  const opened = await openTimeline(bench)
  // The first page is already in this figure, so the difference holds only what the later notes
  // take.
  const before = await heapOf(opened)
  await loadNotes(opened, many)
  const after = await heapOf(opened)
  await opened.close()
  return [{ what: `Memory of ${many} notes above the first page`, client: after - before, unit: 'MB', most: 20 }]
}

export async function heapOf({ devtools }: OpenPage): Promise<number> {
  // Without this, garbage not yet collected would count as used, and the difference would depend
  // on when the collector last ran.
  await devtools.send('HeapProfiler.collectGarbage')
  const { usedSize } = await devtools.send('Runtime.getHeapUsage')
  return usedSize / 1_000_000
}

export const scrolling: Measure = async bench => [
  ...await scrollWith(bench, 1, { frames: 60, longFrames: 0 }),
  ...await scrollWith(bench, 4, { frames: 40, longFrames: 3 }),
]

const distance = 20_000
const seconds = 5

async function scrollWith(bench: Bench, slowdown: number, target: { frames: number, longFrames: number }) {
  const opened = await openTimeline(bench)
  await loadNotes(opened, many)
  const { perSecond, long } = await scrollDown(opened, slowdown)
  await opened.close()
  const processor = slowdown > 1 ? ', slow processor' : ''
  return [
    { what: `Frames a second while scrolling${processor}`, client: perSecond, unit: '', least: target.frames * 0.98 },
    { what: `Frames over 50 ms while scrolling${processor}`, client: long, unit: '', most: target.longFrames },
  ]
}

export const besideWidgets: Measure = async (bench) => {
  const opened = await openTimeline(bench)
  await loadNotes(opened, 5 * few)
  // Gives back a function, since inTurn calls each side repeatedly. An empty display removes the
  // inline style and shows the widgets again after a 'none' run.
  const framesWith = (display: string) => async () => {
    // Its place stays, so that the notes are as wide.
    await opened.page.locator('.widgets').first().evaluate((column, display) => {
      column.style.minWidth = '333px'
      ;(column.firstElementChild as HTMLElement).style.display = display
    }, display)
    return (await scrollDown(opened, 4)).perSecond
  }
  const frames = await inTurn(3, framesWith(''), framesWith('none'))
  await opened.close()
  return [{ what: 'Frames while scrolling beside widgets ÷ without', ...frames, unit: '', least: 0.9 }]
}

async function scrollDown(opened: OpenPage, slowdown: number): Promise<{ perSecond: number, long: number }> {
  // An earlier call may have left the processor slowed down. Full speed lets the page return to
  // the top and settle before the measured slowdown starts.
  await opened.devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await opened.page.evaluate(() => window.scrollTo(0, 0))
  await opened.page.waitForTimeout(500)
  await opened.devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  await opened.page.evaluate(() => {
    const frames = ((globalThis as any).frames = [] as number[])
    const tick = (time: number) => {
      frames.push(time)
      // A later call puts a new array in place, which ends the loop of the call before; otherwise
      // old loops would pile up on the same page.
      if (frames === (globalThis as any).frames)
        requestAnimationFrame(tick)
    }
    requestAnimationFrame(tick)
  })
  // A negative distance scrolls down: 20,000 pixels at 4,000 a second, for five seconds. Without a
  // fling, the movement ends with the gesture.
  await opened.devtools.send('Input.synthesizeScrollGesture', {
    x: 640,
    y: 450,
    yDistance: -distance,
    speed: distance / seconds,
    gestureSourceType: 'touch',
    preventFling: true,
  })
  const times = await opened.page.evaluate(() => (globalThis as any).frames as number[])
  // Frames at 0, 16 and 80 ms give gaps of 16 and 64: one long frame, and 2 gaps in 0.08 s make 25
  // a second.
  const gaps = times.slice(1).map((time, index) => time - times[index]!)
  return { perSecond: gaps.length / ((times.at(-1)! - times[0]!) / 1000), long: gaps.filter(gap => gap > 50).length }
}

export const liveNotes: Measure = async (bench) => {
  const opened = await openTimeline(bench)
  await loadNotes(opened, few)
  const withFew = await timeOfLiveNote(bench, opened)
  await loadNotes(opened, many)
  const withMany = await timeOfLiveNote(bench, opened)
  await opened.close()
  return [{ what: `A live note with ${many} notes ÷ with ${few}`, client: withMany, yardstick: withFew, unit: 'ms', most: 1.5 }]
}

export async function timeOfLiveNote({ instance }: Bench, { page }: OpenPage): Promise<number> {
  // Further down, new notes wait for the reader to come back.
  await page.evaluate(() => window.scrollTo(0, 0))
  const times: number[] = []
  // The number makes each text different, while the mark "a live note" is found in all nine.
  for (let run = 0; run < 9; run++)
    times.push(await timeOfEvent(page, 'a live note', () => instance.addNote({ by: 'person1', text: `a live note, number ${run}` })))
  return median(times)
}

export const liveReactions: Measure = async (bench) => {
  const opened = await openTimeline(bench)
  await loadNotes(opened, few)
  const withFew = await timeOfReaction(bench, opened)
  await loadNotes(opened, 10 * few)
  const withMany = await timeOfReaction(bench, opened)
  await opened.close()
  return [{ what: `A live reaction with ${10 * few} notes ÷ with ${few}`, client: withMany, yardstick: withFew, unit: 'ms', most: 3 }]
}

async function timeOfReaction({ instance }: Bench, { page }: OpenPage): Promise<number> {
  // Picked anew for each call: once the list has grown, its last card is another note, so the nine
  // people react to one they haven't reacted to yet.
  const noteId = (await page.locator(noteCard).last().getAttribute('data-note-id'))!
  const times: number[] = []
  for (let person = 1; person <= 9; person++)
    times.push(await timeOfEvent(page, '"reacted"', () => instance.act(`person${person}`, 'notes/reactions/create', { noteId, reaction: '🎉' })))
  return median(times)
}

/** From the arrival of the frame that holds the mark to the first frame drawn after the page has changed. */
export async function timeOfEvent(page: Page, mark: string, cause: () => unknown): Promise<number> {
  // Not awaited here, because it resolves only after the cause below has changed the page;
  // awaiting it now would wait for ever.
  const measured = page.evaluate(mark => new Promise<number>((resolve) => {
    const parse = JSON.parse
    let arrived = 0
    JSON.parse = (text, ...rest) => {
      if (!arrived && text.includes(mark))
        arrived = performance.now()
      return parse(text, ...rest)
    }
    const observer = new MutationObserver(() => {
      // Changes before the marked message, such as a clock ticking on, don't count and leave the
      // observer running.
      if (!arrived)
        return
      observer.disconnect()
      JSON.parse = parse
      // The timeout queued from the frame callback runs after that frame's rendering work, so
      // layout and painting are included.
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - arrived)))
    })
    observer.observe(document.body, { subtree: true, childList: true, characterData: true })
  }), mark)
  // Time for the hook on JSON.parse and the observer to be in place before the event is caused.
  await page.waitForTimeout(100)
  cause()
  return measured
}
