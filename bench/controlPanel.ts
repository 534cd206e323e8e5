/*
 * Measures the control panel where it has much to handle: a filter of users, a field with 20,000
 * hosts, thousands of chosen emoji, and the time after its dashboard was left. Each measure enters
 * through `openPanel`, which makes the reader an administrator. Typing is compared with a bare
 * field in the same page, the emoji with a smaller set, and idling with the same page before the
 * visit. The hosts and the emoji are put back afterwards, as they belong to the shared instance.
 */
import type { Bench, Measure, OpenPage } from './bench'
import { busyTime, inTurn, median, timeOfNotes, timeToLetters } from './bench'
import { useEmoji } from './picker'

/** Opens a page of the control panel, with the reader as its administrator. */
async function openPanel(bench: Bench, path: string): Promise<OpenPage> {
  const reader = bench.instance.world.db.people.find(({ username }) => username === 'reader')!
  reader.isAdmin = true
  // This first visit only serves to bring the new rights into local storage; the page at `path`
  // would otherwise start without them.
  const opened = await bench.open('/')
  await timeOfNotes(opened, 10)
  // The rights that a page starts with are those of the visit before.
  await opened.page.waitForFunction(id => JSON.parse(localStorage[`accountNews:${id}`] ?? '{}').isAdmin, reader.id)
  await opened.page.goto(path)
  return opened
}

export const userFilter: Measure = async (bench) => {
  const opened = await openPanel(bench, '/admin/users')
  const field = opened.page.getByRole('textbox', { name: 'Username' })
  await field.evaluate(field => field.closest('main')!.prepend(Object.assign(document.createElement('input'), { id: 'bare' })))
  const bare = opened.page.locator('#bare')
  const times = await inTurn(5, () => timeToLetters(field, 'person'), () => timeToLetters(bare, 'person'))
  await opened.close()
  return [{ what: 'From key to letter in the filter of users ÷ bare', ...times, unit: 'ms', most: 1.5 }]
}

export const blockedHosts: Measure = async (bench) => {
  bench.instance.world.meta.blockedHosts = Array.from({ length: 20_000 }, (_, index) => `server${index}.example`)
  const opened = await openPanel(bench, '/admin/instance-block')
  const field = opened.page.getByRole('textbox').last()
  await field.evaluate((field: HTMLTextAreaElement) => {
    // The copy holds the same text at the same size, so what the browser itself spends on so long
    // a text falls on both sides.
    const bare = Object.assign(document.createElement('textarea'), { id: 'bare', value: field.value })
    bare.style.cssText = `display: block; width: ${field.offsetWidth}px; height: ${field.offsetHeight}px`
    field.closest('main')!.append(bare)
  })
  const timeIn = (selector: typeof field) => async () => {
    // With the caret at the very start, the whole list lies behind each letter. `new.example` has
    // 11 of them, hence the division.
    await selector.press('Control+Home')
    return await busyTime(opened, () => selector.pressSequentially('new.example', { delay: 50 })) / 11
  }
  const times = await inTurn(5, timeIn(field), timeIn(opened.page.locator('#bare')))
  await opened.close()
  bench.instance.world.meta.blockedHosts = []
  return [{ what: 'A letter among 20,000 blocked hosts ÷ in a bare field', ...times, unit: 'ms', most: 1.5 }]
}

export const chosenEmoji: Measure = async (bench) => {
  const timeWith = async (count: number) => {
    const restore = useEmoji(bench, count)
    const opened = await openPanel(bench, '/admin/emojis')
    const { page } = opened
    await page.getByText('Select mode').click()
    await page.evaluate(async (count) => {
      // Scrolling to the end again in each frame lets the page add further emoji until `count` of
      // them can be chosen. Only then does `Select all` follow.
      while (document.querySelectorAll('main [aria-pressed]').length < count) {
        window.scrollTo(0, document.documentElement.scrollHeight)
        await new Promise(requestAnimationFrame)
      }
      window.scrollTo(0, 0)
    }, count)
    await page.getByRole('button', { name: 'Select all' }).click()
    await page.waitForTimeout(1000)
    const times: number[] = []
    // Of the ten times, `median` takes the sixth smallest.
    for (let click = 0; click < 10; click++)
      times.push(await busyTime(opened, () => page.locator('main [aria-pressed]').first().click()))
    await opened.close()
    restore()
    return median(times)
  }
  const times = await inTurn(1, () => timeWith(3000), () => timeWith(300))
  return [{ what: 'A click with 3,000 emoji chosen ÷ with 300', ...times, unit: 'ms', most: 3 }]
}

/** The panel lies in the page cache then, where its charts should rest. */
export const afterDashboard: Measure = async (bench) => {
  const opened = await openPanel(bench, '/')
  const { page } = opened
  const idle = async () => {
    await page.waitForTimeout(5000)
    // A single timer runs then, and whatever else the machine does shows in it.
    const times: number[] = []
    while (times.length < 6)
      times.push(await busyTime(opened, () => page.waitForTimeout(10_000), 'ScriptDuration'))
    // Disturbance can only add to a window, so the least of the six comes nearest to the page's
    // own work.
    return Math.min(...times)
  }
  const yardstick = await idle()
  // The way there and back goes by links, not by `goto`: a fresh load would throw away the
  // document that holds the panel, and with it whatever its charts still do.
  await page.getByRole('link', { name: 'Control Panel' }).first().click()
  await page.getByRole('link', { name: 'Dashboard' }).first().click()
  await page.locator('main canvas').first().waitFor()
  await page.waitForTimeout(5000)
  await page.getByRole('link', { name: 'Timeline' }).first().click()
  const client = await idle()
  await opened.close()
  return [{ what: 'Idle scripts after a visit to the dashboard ÷ before', client, yardstick, unit: 'ms', most: 1.1 }]
}
