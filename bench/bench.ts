import type { Browser, CDPSession, Locator, Page } from '@playwright/test'
import type { Instance } from '../instance'
import type { PlainBrowser } from './plainBrowser'

/** One line of the table. Times are milliseconds, sizes kilobytes. */
export interface Result {
  what: string
  client: number
  /** the yardstick: a bare page, or the same with less to do */
  yardstick?: number
  unit: string
  /** what the ratio, or without a yardstick the value itself, should stay within */
  most?: number
  least?: number
}

export interface Bench {
  instance: Instance
  /** Opens an address as the signed-in reader, in a browser profile of its own unless one is given. */
  open: (path: string, options?: OpenOptions) => Promise<OpenPage>
  /** The reader in a browser profile of its own, for no more than to tell how long a page takes. */
  newVisitor: (language?: string) => Promise<Visitor>
}

export interface Visitor {
  /** Milliseconds from the navigation to ten notes on the screen. */
  timeToNotes: (path: string, options?: { slowdown?: number, staysFor?: number }) => Promise<number>
  close: () => Promise<void>
}

export interface OpenOptions {
  /** how many times slower the processor is */
  slowdown?: number
  language?: string
  /** further entries of local storage */
  stored?: Record<string, string>
  from?: OpenPage
}

export interface OpenPage {
  page: Page
  devtools: CDPSession
  close: () => Promise<void>
}

export type Measure = (bench: Bench) => Promise<Result[]>

export interface Run {
  client: number
  yardstick: number
}

export const noteCard = '[data-note-id]'

export function median(values: number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)]!
}

/** How long the page's main thread works, or only its scripts, while something happens. */
export async function busyTime({ devtools }: OpenPage, act: () => Promise<unknown>, work: 'TaskDuration' | 'ScriptDuration' = 'TaskDuration'): Promise<number> {
  const total = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === work)!.value * 1000
  }
  await devtools.send('Performance.enable')
  const before = await total()
  await act()
  return await total() - before
}

/** Runs both in turn, so that whatever else the machine does touches both. */
export async function inTurn(times: number, client: () => Promise<number>, yardstick: () => Promise<number>): Promise<Run> {
  const runs: Run[] = []
  while (runs.length < times)
    runs.push({ client: await client(), yardstick: await yardstick() })
  return medianOf(runs)
}

export function medianOf(runs: Run[]): Run {
  return { client: median(runs.map(({ client }) => client)), yardstick: median(runs.map(({ yardstick }) => yardstick)) }
}

/** Each in turn, so that whatever else the machine does touches all; the first rounds only warm up. */
export function timesOf(...tasks: (() => void)[]): number[] {
  const rounds = Array.from({ length: 25 }, () => tasks.map((task) => {
    const start = performance.now()
    task()
    return performance.now() - start
  })).slice(5)
  return tasks.map((_, index) => median(rounds.map(round => round[index]!)))
}

// The compiler wraps named functions in this helper; in the page there is none.
const namesAreKept = 'globalThis.__name = named => named'

export async function benchOf(instance: Instance, browser: Browser, plainBrowser?: PlainBrowser): Promise<Bench> {
  const { user, credential } = instance.addUser({ username: 'reader', name: 'Reader', avatarUrl: '/sample/face-panda.webp' })
  const stored = {
    'panvex::base': { serverDisconnectedBehavior: 'nothing' },
    'account': { ...user, token: credential, instanceUrl: instance.url },
    // Signing in leaves it there.
    'instance': await instance.act('reader', 'meta', {}),
    'accounts': [{ id: user.id, token: credential, instanceUrl: instance.url }],
  }
  const storageIn = (language: string) =>
    [...Object.entries(stored).map(([name, value]) => ({ name, value: JSON.stringify(value) })), { name: 'lang', value: language }]

  return {
    instance,
    async open(path, { slowdown = 1, language = 'en-US', stored = {}, from } = {}) {
      const context = from?.page.context() ?? await browser.newContext({
        baseURL: instance.url,
        viewport: { width: 1280, height: 900 },
        colorScheme: 'light',
        storageState: { cookies: [], origins: [{ origin: instance.url, localStorage: [...storageIn(language), ...Object.entries(stored).map(([name, value]) => ({ name, value }))] }] },
      })
      await context.addInitScript(namesAreKept)
      const page = await context.newPage()
      await page.addInitScript(watchNotes, noteCard)
      const devtools = await context.newCDPSession(page)
      if (slowdown > 1)
        await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
      await page.goto(path, { waitUntil: 'commit' })
      return { page, devtools, close: () => from ? page.close() : context.close() }
    },
    async newVisitor(language = 'en-US') {
      const signIn = storageIn(language).map(({ name, value }) => `localStorage[${JSON.stringify(name)}] ??= ${JSON.stringify(value)}`)
      const profile = await plainBrowser!.openProfile(`${namesAreKept}; ${signIn.join(';')}; (${watchNotes})('${noteCard}')`)
      return {
        timeToNotes: (path, { slowdown, staysFor = 0 } = {}) =>
          profile.visit(instance.url + path, `${seen(10)}.then(time => new Promise(go => setTimeout(go, ${staysFor}, time)))`, slowdown),
        close: () => profile.close(),
      }
    },
  }
}

/** Runs in each page from its start: remembers when the first note came, and when one and ten stood on the screen. */
function watchNotes(selector: string) {
  performance.setResourceTimingBufferSize(20_000)
  const seen = ((globalThis as any).seen = {} as Record<number, number>)
  const look = () => {
    const count = document.querySelectorAll(selector).length
    for (const wanted of [1, 10]) {
      if (count >= wanted)
        seen[wanted] ??= performance.now()
    }
    if (!seen[10])
      requestAnimationFrame(look)
  }
  // Looks only at what is new: a page without notes mustn't pay for this.
  const isNote = (node: Node) => node instanceof Element && (node.matches(selector) || node.querySelector(selector))
  new MutationObserver((changes, observer) => {
    if (changes.some(({ addedNodes }) => [...addedNodes].some(isNote))) {
      (globalThis as any).firstInserted = performance.now()
      observer.disconnect()
      requestAnimationFrame(look)
    }
  }).observe(document, { subtree: true, childList: true })
}

function seen(count: 1 | 10) {
  return `new Promise((resolve) => {
  const look = () => seen[${count}] ? resolve(seen[${count}]) : requestAnimationFrame(look)
  look()
})`
}

/** When the page had shown so many notes, in milliseconds since its navigation began. */
export async function timeOfNotes({ devtools }: OpenPage, count: 1 | 10): Promise<number> {
  const { result } = await devtools.send('Runtime.evaluate', { expression: seen(count), awaitPromise: true })
  return result.value
}

/** Types into a field; gives the time from a key to its letter on the screen. */
export async function timeToLetters(field: Locator, typed: string): Promise<number> {
  await field.fill('')
  await field.evaluate((field) => {
    const times: number[] = (globalThis as any).times = []
    let pressed = 0
    ;(field as HTMLElement).onkeydown = () => pressed = performance.now()
    ;(field as HTMLElement).oninput = () => requestAnimationFrame(() => setTimeout(() => times.push(performance.now() - pressed)))
  })
  await field.pressSequentially(typed, { delay: 50 })
  if (await field.inputValue() !== typed)
    throw new Error('Letters were lost')
  return median(await field.page().evaluate(() => (globalThis as any).times))
}
