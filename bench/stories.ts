/*
 * Measures what stories cost: at the start of the timeline, and while one is open. Both measures
 * first create stories through tell. The first has to take its yardstick before that, the second
 * compares the open story with the same page at rest.
 */
import type { Bench, Measure } from './bench'
import { busyTime, inTurn, median, timeOfNotes } from './bench'

const customization = { backgroundColor: '#224466', textColor: '#ffffff', filter: null, effect: null, channel: 'public' } as const

function tell({ instance }: Bench, count: number) {
  // The authors are person1 onwards, so nine stories come from nine people, person1 to person9.
  return Promise.all(Array.from({ length: count }, (_, index) =>
    instance.act(`person${index + 1}`, 'quick-pruffs/create', { content: `What a day, number ${index}`, customization })))
}

/** The strip comes after the first notes, and holds them up by nothing. */
export const startWithStories: Measure = async (bench) => {
  const timeOfStart = async () => {
    const visitor = await bench.newVisitor()
    // An unmeasured first visit, so that the seven that follow are all returning visits, with and
    // without stories alike.
    await visitor.timeToNotes('/', { staysFor: 2000 })
    const times: number[] = []
    while (times.length < 7)
      times.push(await visitor.timeToNotes('/'))
    await visitor.close()
    return median(times)
  }
  // Has to come before the stories are made, since nothing here takes them away again.
  const yardstick = await timeOfStart()
  await tell(bench, 9)
  const client = await timeOfStart()
  return [{ what: 'Navigation to ten notes with stories ÷ without', client, yardstick, unit: 'ms', most: 1.15 }]
}

export const oneStory: Measure = async (bench) => {
  await tell(bench, 1)
  const opened = await bench.open('/')
  const { page } = opened
  await timeOfNotes(opened, 10)
  const story = page.getByRole('list', { name: 'Quibs' }).getByRole('button').first()
  await story.waitFor()
  // Lets the work of starting die down, or it would count towards the first measurement.
  await page.waitForTimeout(3000)
  // Scripts alone would be compared with nothing: an idle page runs none.
  const timeOfPage = () => busyTime(opened, () => page.waitForTimeout(4000))
  // The story is opened before the clock starts and closed after it. The second of waiting
  // afterwards keeps the closing out of the idle time measured next.
  const times = await inTurn(3, async () => {
    await story.click()
    await page.waitForTimeout(500)
    const time = await timeOfPage()
    await page.keyboard.press('Escape')
    await page.waitForTimeout(1000)
    return time
  }, timeOfPage)
  await opened.close()
  return [{ what: 'Four seconds of a story ÷ of an idle page', ...times, unit: 'ms', most: 3 }]
}
