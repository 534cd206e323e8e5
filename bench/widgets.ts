import type { Bench, Measure } from './bench'
import { busyTime, inTurn, median, timeOfNotes } from './bench'
import { timeOfEvent } from './list'

/** The reader with other preferences than usual. */
async function open(bench: Bench, preferences: object) {
  const { id } = bench.instance.signIn('reader')!.user
  const opened = await bench.open('/', { stored: { [`panvex::base::${id}`]: JSON.stringify(preferences) } })
  await timeOfNotes(opened, 10)
  return opened
}

export const idleBars: Measure = async (bench) => {
  const props = { url: 'https://news.example/', refreshIntervalSec: 120, display: 'marquee', marqueeDuration: 100 }
  const timeWith = async (count: number) => {
    const statusbars = Array.from({ length: count }, (_, index) => ({ id: `b${index}`, type: 'rss', name: `Bar ${index}`, props }))
    const opened = await open(bench, { statusbars })
    await opened.page.waitForTimeout(5000)
    const time = await busyTime(opened, () => opened.page.waitForTimeout(5000))
    await opened.close()
    return time
  }
  const times = await inTurn(3, () => timeWith(3), () => timeWith(0))
  return [{ what: 'Five idle seconds with three news bars ÷ with none', ...times, unit: 'ms', most: 1.5 }]
}

export const longMetrics: Measure = async (bench) => {
  const opened = await open(bench, { widgets: [{ name: 'serverMetric', id: 'm', place: null, data: {} }] })
  await opened.page.getByText('MEM').waitFor()
  const channel = [...bench.instance.world.stream.openChannels('serverStats')][0]!
  let sent = 0
  const send = () => channel.send('stats', { cpu: sent++ % 100 / 100, mem: { active: 1e9 }, net: { rx: 1000, tx: 1000 } })
  const timeAfter = async (count: number) => {
    for (let left = count - sent; left > 0; left--)
      send()
    await opened.page.waitForTimeout(1000)
    const times: number[] = []
    for (let run = 0; run < 15; run++)
      times.push(await timeOfEvent(opened.page, '"cpu"', send))
    return median(times)
  }
  const yardstick = await timeAfter(60)
  const client = await timeAfter(5000)
  await opened.close()
  return [{ what: 'A sample of the server after 5,000 others ÷ after 60', client, yardstick, unit: 'ms', most: 1.2 }]
}
