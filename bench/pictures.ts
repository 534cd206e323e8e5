/*
 * Sets up users with few and many pictures, then traces the browser while the client goes from the
 * timeline to such a user's page. The longest task on the renderer's main thread is the result.
 * The users must exist before a page opens, because the way to them is a link in the timeline.
 */
import type { Bench, Measure, OpenPage } from './bench'
import { samplePictures } from '../instance/drive/samplePictures'
import { newId } from '../instance/ids'
import { inTurn, timeOfNotes } from './bench'

const lastYear = new Date(Date.now() - 365 * 24 * 60 * 60 * 1000)

/** Somebody's page with the pictures of ten notes, each over a placeholder of its colours. */
export const placeholders: Measure = async (bench) => {
  // The one with 20 serves only for the untimed first visit; 100 and 10 are compared.
  for (const count of [20, 10, 100])
    addPhotographer(bench, count)
  const { client, yardstick } = await inTurn(5, () => longestTask(bench, 100), () => longestTask(bench, 10))
  return [{ what: 'Longest task with 100 pictures ÷ with 10', client, yardstick, unit: 'ms', most: 2 }]
}

function addPhotographer({ instance }: Bench, count: number) {
  const { user } = instance.addUser({ username: `photographer${count}` })
  const pictures = Object.values(samplePictures)
  for (let note = 0; note < 10; note++) {
    // Ten notes share the count, so 100 makes 10 files a note. The samples repeat when they run
    // out, each time under a new id.
    const files = Array.from({ length: count / 10 }, (_, index) => instance.world.db.files.add({
      ...pictures[index % pictures.length]!.file,
      id: newId(),
      userId: user.id,
      createdAt: lastYear.toISOString(),
    }))
    instance.addNote({ by: user.username, createdAt: lastYear, fileIds: files.map(({ id }) => id) })
  }
  // The way to their page leads over the timeline.
  instance.addNote({ by: user.username, text: 'Have you seen my pictures?' })
}

interface TraceEvent {
  name: string
  /** microseconds */
  dur?: number
  pid: number
  tid: number
  args: { name?: string }
}

/** How long the page answers nobody at most while somebody's page comes up. */
async function longestTask(bench: Bench, count: number): Promise<number> {
  const opened = await bench.open('/')
  await timeOfNotes(opened, 10)
  // The first visit loads the code, which isn't the question.
  await visit(opened, 'photographer20')
  // The next link is looked for in the timeline again, and going back stays out of the trace.
  await opened.page.goBack()

  const browser = opened.page.context().browser()!
  await browser.startTracing(opened.page, { categories: ['toplevel'] })
  await visit(opened, `photographer${count}`)
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] }
  await opened.close()

  // A thread's number is taken together with its process, as the trace covers several processes.
  const thread = ({ pid, tid }: TraceEvent) => `${pid}:${tid}`
  // The trace names its threads in events of their own; these pick out the main threads whose
  // tasks count.
  const mainThreads = new Set(traceEvents.filter(({ args }) => args.name === 'CrRendererMain').map(thread))
  const tasks = traceEvents.filter(event => event.name === 'ThreadControllerImpl::RunTask' && mainThreads.has(thread(event)))
  // Durations come in microseconds: 48,000 becomes 48 ms.
  return Math.max(...tasks.map(({ dur }) => dur ?? 0)) / 1000
}

async function visit({ page }: OpenPage, username: string) {
  await page.locator(`a[href="/@${username}"]`).first().click()
  await page.locator('#photos-container .tile').first().waitFor()
  // Waits until the network has been quiet, so that work following the pictures' arrival falls
  // within the trace.
  await page.waitForLoadState('networkidle')
}
