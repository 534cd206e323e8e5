import type { Bench, Measure, OpenPage } from './bench'
import { busyTime, inTurn, median, noteCard } from './bench'
import { loadNotes, openTimeline } from './list'

const few = 30
const many = 1000

/** Notes that arrive while somebody reads further down wait for them at the top. */
export const queuedNotes: Measure = async (bench) => {
  const opened = await openTimeline(bench)
  await loadNotes(opened, 300)
  // The first time draws the notes, which isn't the question.
  await timeOfScroll(opened)
  const withNone = await timeOfScroll(opened)
  await receive(bench, opened, many)
  const withMany = await timeOfScroll(opened)
  await timeOfReturn(bench, opened, few)
  const returns = await inTurn(5, () => timeOfReturn(bench, opened, many), () => timeOfReturn(bench, opened, few))
  await opened.close()
  return [
    { what: `Scrolling with ${many} notes queued ÷ with none`, client: withMany, yardstick: withNone, unit: 'ms', most: 1.3 },
    { what: `Way to the newest with ${many} queued ÷ with ${few}`, ...returns, unit: 'ms', most: 3 },
  ]
}

async function timeOfScroll(opened: OpenPage): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < 5; run++) {
    await opened.page.evaluate(() => window.scrollTo(0, 2000))
    times.push(await busyTime(opened, () => opened.devtools.send('Input.synthesizeScrollGesture', {
      x: 640,
      y: 450,
      yDistance: -4000,
      speed: 4000,
      gestureSourceType: 'touch',
      preventFling: true,
    })))
  }
  return median(times)
}

async function timeOfReturn(bench: Bench, opened: OpenPage, count: number): Promise<number> {
  await opened.page.evaluate(() => window.scrollTo(0, 2000))
  const newest = await receive(bench, opened, count)
  return opened.page.evaluate(async ({ newest, noteCard }) => {
    const nextFrame = () => new Promise(requestAnimationFrame)
    const start = performance.now()
    // More than a screenful: who only scrolls up reads on through them.
    Array.from(document.querySelectorAll('button')).find(({ textContent }) => textContent.includes('new pruffs'))!.click()
    while (document.querySelector<HTMLElement>(noteCard)!.dataset.noteId !== newest)
      await nextFrame()
    await nextFrame()
    return performance.now() - start
  }, { newest, noteCard })
}

/** Lets so many live notes arrive; gives the id of the last one. */
async function receive({ instance }: Bench, { page }: OpenPage, count: number): Promise<string> {
  let newest = ''
  for (let sent = 1; sent <= count; sent++) {
    newest = instance.addNote({ by: 'person1', text: `Queued note ${sent}` }).id
    if (sent % 10 === 0)
      await page.waitForTimeout(20)
  }
  await page.waitForTimeout(500)
  return newest
}
