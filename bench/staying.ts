import type { Bench, Measure, OpenPage } from './bench'
import { busyTime, timeOfNotes } from './bench'
import { heapOf, loadNotes, timeOfLiveNote } from './list'

/** Ten minutes with five notes a second, in less time. */
const liveNotes = 3000

export const busyTimeline: Measure = async (bench) => {
  const opened = await bench.open('/')
  await timeOfNotes(opened, 10)
  const receive = async (count: number) => {
    for (let sent = 0; sent < count; sent += 10) {
      for (let index = 0; index < 10; index++)
        bench.instance.addNote({ by: `person${index}`, text: `Busy note ${sent + index}` })
      await opened.page.waitForTimeout(20)
    }
  }
  // The first ones fill the list to its usual length, and the engine's tables and compiled code to theirs.
  await receive(500)
  const early = { time: await timeOfLiveNote(bench, opened), heap: await heapOf(opened) }
  await receive(liveNotes)
  const late = { time: await timeOfLiveNote(bench, opened), heap: await heapOf(opened) }
  await opened.close()
  return [
    { what: `A live note after ${liveNotes} others ÷ before them`, client: late.time, yardstick: early.time, unit: 'ms', most: 1.2 },
    { what: `Memory after ${liveNotes} live notes ÷ before them`, client: late.heap, yardstick: early.heap, unit: 'MB', most: 1.3 },
  ]
}

export const wandering: Measure = async (bench) => {
  const opened = await bench.open('/')
  await timeOfNotes(opened, 10)
  await visitPages(opened, 10)
  const early = await kept(bench, opened)
  await visitPages(opened, 90)
  const late = await kept(bench, opened)
  await opened.close()
  return [
    { what: 'Nodes kept after 100 pages ÷ after 10', client: late.nodes, yardstick: early.nodes, unit: '', most: 1.2 },
    { what: 'Open channels after 100 pages ÷ after 10', client: late.channels, yardstick: early.channels, unit: '', most: 1.2 },
  ]
}

/** The pages of people stay in the page cache, where they should rest. */
export const afterPeople: Measure = async (bench) => {
  const people = ['person1', 'person2', 'person3', 'person4', 'person5']
  people.forEach(by => bench.instance.addNote({ by, text: 'Come and see me' }))
  const opened = await bench.open('/')
  const { page } = opened
  await timeOfNotes(opened, 10)
  // With fewer notes there would be hardly anything to measure.
  await loadNotes(opened, 300)
  await page.waitForTimeout(5000)
  const before = await idleTime(opened)
  for (const person of people) {
    await page.locator(`main a[href="/@${person}"]`).first().click()
    await page.getByText('Joined on').waitFor()
    await page.waitForTimeout(1000)
    await page.getByRole('navigation').getByRole('link', { name: 'Timeline' }).first().click()
    await page.waitForTimeout(500)
  }
  await page.waitForTimeout(5000)
  const after = await idleTime(opened)
  await opened.close()
  return [{ what: 'Idle scripts after visiting five people ÷ before', client: after, yardstick: before, unit: 'ms', most: 1.1 }]
}

/** Of ten seconds, in which every clock has ticked: the quietest of three. */
async function idleTime(opened: OpenPage): Promise<number> {
  await opened.devtools.send('HeapProfiler.collectGarbage')
  const times: number[] = []
  while (times.length < 3)
    times.push(await busyTime(opened, () => opened.page.waitForTimeout(10_000), 'ScriptDuration'))
  return Math.min(...times)
}

async function visitPages({ page }: OpenPage, count: number) {
  const links = ['Notifications', 'Favorites', 'Settings', 'Timeline']
  for (let visit = 0; visit < count; visit++) {
    await page.getByRole('navigation').getByRole('link', { name: links[visit % links.length] }).first().click()
    await page.waitForTimeout(100)
  }
}

async function kept({ instance }: Bench, { page, devtools }: OpenPage) {
  // A channel outlives its last view by three seconds.
  await page.waitForTimeout(4000)
  await devtools.send('HeapProfiler.collectGarbage')
  const { nodes } = await devtools.send('Memory.getDOMCounters')
  const channels = [...instance.world.stream.openChannels()].filter(({ me }) => me?.username === 'reader').length
  return { nodes, channels }
}
