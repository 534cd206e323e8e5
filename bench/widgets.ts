/*
 * Measures what widgets cost a page that is already running: the work of five idle seconds with
 * news bars and without, and the time one server sample takes after few and after many others.
 * Both measures open the page through one helper, which hands it the widgets as stored
 * preferences.
 */
import type { Bench, Measure } from './bench'
import { busyTime, inTurn, median, timeOfNotes } from './bench'
import { timeOfEvent } from './list'

/** The reader with other preferences than usual. */
async function open(bench: Bench, preferences: object) {
  // The storage key holds the reader's id, so the sign-in comes before the page opens.
  const { id } = bench.instance.signIn('reader')!.user
  const opened = await bench.open('/', { stored: { [`panvex::base::${id}`]: JSON.stringify(preferences) } })
  await timeOfNotes(opened, 10)
  return opened
}

export const idleBars: Measure = async (bench) => {
  const props = { url: 'https://news.example/', refreshIntervalSec: 120, display: 'marquee', marqueeDuration: 100 }
  const timeWith = async (count: number, hasDot: boolean) => {
    const statusbars = Array.from({ length: count }, (_, index) => ({ id: `b${index}`, type: 'rss', name: `Bar ${index}`, props }))
    const opened = await open(bench, { statusbars })
    if (hasDot) {
      await opened.page.evaluate(() => {
        const dot = document.body.appendChild(document.createElement('div'))
        dot.style.cssText = 'position: fixed; top: 0; left: 0; width: 8px; height: 8px; background: red'
        // It never ends, so it still moves when the measured span begins, seconds later.
        dot.animate([{}, { transform: 'translateX(100px)' }], { duration: 1000, iterations: Infinity })
      })
    }
    await opened.page.waitForTimeout(2000)
    // Otherwise the browser tidies up after the start while it's measured.
    await opened.devtools.send('HeapProfiler.collectGarbage')
    await opened.page.waitForTimeout(5000)
    const time = await busyTime(opened, () => opened.page.waitForTimeout(5000))
    await opened.close()
    return time
  }
  // The browser tells a page of each frame that it draws, whatever moves: the second line is without that share.
  return [
    { what: 'Five idle seconds with three news bars ÷ with none', ...await inTurn(3, () => timeWith(3, false), () => timeWith(0, false)), unit: 'ms', most: 1.5 },
    { what: 'The same, while a dot moves in both', ...await inTurn(3, () => timeWith(3, true), () => timeWith(0, true)), unit: 'ms', most: 1.5 },
  ]
}

export const longMetrics: Measure = async (bench) => {
  const opened = await open(bench, { widgets: [{ name: 'serverMetric', id: 'm', place: null, data: {} }] })
  await opened.page.getByText('MEM').waitFor()
  let sent = 0
  const send = () => {
    // The load runs from 0 to 0.99 and starts over with the 101st sample.
    const sample = { cpu: sent++ % 100 / 100, mem: { active: 1e9 }, net: { rx: 1000, tx: 1000 } }
    // The page may have connected anew.
    for (const channel of bench.instance.world.stream.openChannels('serverStats'))
      channel.send('stats', sample)
  }
  const timeAfter = async (count: number) => {
    // Fills up to the count instead of adding it: if the 15 timed runs after 60 send one sample
    // each, the second call starts at 75 and sends 4,925.
    for (let left = count - sent; left > 0; left--)
      send()
    await opened.page.waitForTimeout(1000)
    const times: number[] = []
    for (let run = 0; run < 15; run++)
      times.push(await timeOfEvent(opened.page, '"cpu"', send))
    return median(times)
  }
  // Both counts use one page, whose samples only add up, so the small one goes first; the other
  // way round nothing would be left to send for it.
  const yardstick = await timeAfter(60)
  const client = await timeAfter(5000)
  await opened.close()
  return [{ what: 'A sample of the server after 5,000 others ÷ after 60', client, yardstick, unit: 'ms', most: 1.2 }]
}
