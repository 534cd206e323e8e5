/*
 * Drives the browsers installed on this machine through one small interface, so that the same
 * journey can run in each. Chromium is led by Playwright, Firefox by WebDriver messages over a
 * socket, and WebKit by WebDriver requests over HTTP. The last two are started here as programs on
 * a free port, tried until they answer, and stopped with everything they started. Functions for
 * the page are sent as source text, and their results come back as JSON.
 */
import type { ChildProcess } from 'node:child_process'
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import process from 'node:process'
import { chromium } from '@playwright/test'
import { WebSocket } from 'ws'
import { findChromium } from '../../scripts/chromium.mjs'

/** One window of a browser, as far as the journeys need it. */
export interface Window {
  open: (address: string) => Promise<unknown>
  reload: () => Promise<unknown>
  /** Presses the browser's own Back. */
  goBack: () => Promise<unknown>
  /** Runs a function in the page. It can use nothing from outside but its arguments. */
  run: <Args extends unknown[], Result>(does: (...args: Args) => Result, ...args: Args) => Promise<Awaited<Result>>
  /** Presses keys as a keyboard does: letters, or one of `keys`. */
  press: (...pressed: string[]) => Promise<unknown>
  /**
   * Also ends the programs behind the window, so nothing else can be called afterwards.
   */
  close: () => Promise<unknown>
}

/** How WebDriver names the keys that are no letters. */
export const keys = { enter: '\uE006', tab: '\uE004' }

/** What is installed here, by name. */
export function installedBrowsers(): Record<string, () => Promise<Window>> {
  // A browser that isn't found leaves a falsy value and is filtered out. Nothing is started until
  // one of the returned functions is called.
  return Object.fromEntries(Object.entries({
    Chromium: findChromium() && openChromium,
    Firefox: findProgram('firefox-esr', 'firefox') && openFirefox,
    WebKit: findProgram('WebKitWebDriver') && openWebKit,
  }).filter((entry): entry is [string, () => Promise<Window>] => Boolean(entry[1])))
}

async function openChromium(): Promise<Window> {
  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage()
  // Playwright has names of its own for these keys; letters pass unchanged.
  const names = { [keys.enter]: 'Enter', [keys.tab]: 'Tab' }
  return {
    open: address => page.goto(address),
    reload: () => page.reload(),
    goBack: () => page.goBack(),
    run: async (does, ...args) => read(await page.evaluate(call(does, args))),
    press: async (...pressed) => {
      for (const key of pressed)
        await page.keyboard.press(names[key] ?? key)
    },
    close: () => browser.close(),
  }
}

async function openFirefox(): Promise<Window> {
  const port = await freePort()
  const profile = mkdtempSync(join(tmpdir(), 'firefox-'))
  const program = start(findProgram('firefox-esr', 'firefox')!, '--headless', '--no-remote', '--profile', profile, '--remote-debugging-port', String(port))
  // A refused connection makes `once` reject, and the next try needs a new socket.
  const socket = await retry(async () => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/session`)
    await once(socket, 'open')
    return socket
  })
  const answers = new Map<number, (answer: any) => void>()
  socket.on('message', (data) => {
    const answer = JSON.parse(String(data))
    // Messages that answer no request have no entry here and are dropped.
    answers.get(answer.id)?.(answer)
  })
  const send = async (method: string, params: object) => {
    // Entries are never removed, so the size is the next unused number: 0, then 1, then 2.
    // Deleting answered ones would give a number out twice.
    const id = answers.size
    const answer = await new Promise<any>((resolve) => {
      answers.set(id, resolve)
      socket.send(JSON.stringify({ id, method, params }))
    })
    if (answer.type !== 'success')
      throw new Error(`${method}: ${answer.message}`)
    return answer.result
  }
  await send('session.new', { capabilities: {} })
  // The first window never has the focus, and there keys press no buttons.
  const { context } = await send('browsingContext.create', { type: 'window' })
  return {
    open: url => send('browsingContext.navigate', { context, url, wait: 'complete' }),
    reload: () => send('browsingContext.reload', { context, wait: 'complete' }),
    goBack: () => send('browsingContext.traverseHistory', { context, delta: -1 }),
    run: async (does, ...args) => {
      const { result, exceptionDetails } = await send('script.evaluate', { expression: call(does, args), target: { context }, awaitPromise: true })
      // An error thrown in the page still counts as a successful answer and is told only here.
      if (exceptionDetails)
        throw new Error(exceptionDetails.text)
      return read(result.value)
    },
    press: (...pressed) => send('input.performActions', { context, actions: strokes(pressed) }),
    // The profile can go only after the browser has ended, as it writes there until then.
    close: async () => {
      socket.close()
      await stop(program)
      rmSync(profile, { recursive: true, force: true })
    },
  }
}

async function openWebKit(): Promise<Window> {
  const port = await freePort()
  // The browser gets a virtual screen, and `-a` picks a free display number for it.
  const driver = start('xvfb-run', '-a', 'WebKitWebDriver', `--port=${port}`)
  const send = async (path: string, body?: object, method = 'POST') => {
    const response = await fetch(`http://127.0.0.1:${port}/session${path}`, { method, body: body && JSON.stringify(body) })
    const { value } = await response.json() as any
    if (!response.ok)
      throw new Error(`${path}: ${value.message}`)
    return value
  }
  const { sessionId } = await retry(() => send('', { capabilities: { alwaysMatch: {} } }))
  const session = `/${sessionId}`
  return {
    open: url => send(`${session}/url`, { url }),
    reload: () => send(`${session}/refresh`, {}),
    goBack: () => send(`${session}/back`, {}),
    // The driver takes the body of a function, hence the `return`, and waits for the promise it
    // gives.
    run: async (does, ...args) => read(await send(`${session}/execute/sync`, { script: `return ${call(does, args)}`, args: [] })),
    press: (...pressed) => send(`${session}/actions`, { actions: strokes(pressed) }),
    close: async () => {
      await send(session, undefined, 'DELETE')
      await stop(driver)
    },
  }
}

/** Results travel as text: each driver has another way to write values. The compiler names functions by `__name`. */
function call(does: (...args: any[]) => unknown, args: unknown[]) {
  // Arguments must survive JSON, as they are written into the source. A function adding 1 and 2
  // yields the text '3', which `read` turns into 3; one that returns nothing yields 'null' and so
  // null.
  return `(async __name => JSON.stringify(await (${does})(...${JSON.stringify(args)})) ?? 'null')(made => made)`
}

function read(result: unknown) {
  return JSON.parse(result as string)
}

function strokes(pressed: string[]) {
  return [{
    type: 'key',
    id: 'keyboard',
    actions: pressed.flatMap(value => [{ type: 'keyDown', value }, { type: 'keyUp', value }]),
  }]
}

function findProgram(...names: string[]) {
  // The order of the folders in PATH comes first, that of the names second. Gives undefined if
  // none exists.
  return (process.env.PATH ?? '').split(':').flatMap(folder => names.map(name => join(folder, name))).find(existsSync)
}

function start(program: string, ...args: string[]) {
  // Detached, the program leads a process group of its own, which `stop` relies on.
  return spawn(program, args, { stdio: 'ignore', detached: true })
}

/** With all that it has started. */
async function stop(program: ChildProcess) {
  // Listened for before the signal is sent, or a quick exit would be missed and waited for without
  // end.
  const exit = once(program, 'exit')
  // A negative number addresses the whole group, so a browser started by a driver ends too.
  process.kill(-program.pid!, 'SIGTERM')
  await exit
}

async function freePort(): Promise<number> {
  // Port 0 makes the system choose a free one, which is given back for the browser to take.
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as { port: number }
  server.close()
  return port
}

/** A browser needs a moment until it listens. */
async function retry<Result>(tries: () => Promise<Result>): Promise<Result> {
  // Counts from 100 down to 0, which makes 101 tries with 200 ms between them, so about 20 seconds
  // of waiting before the last error is thrown.
  for (let left = 100; ; left--) {
    try {
      return await tries()
    }
    catch (error) {
      if (!left)
        throw error
      await new Promise(resolve => setTimeout(resolve, 200))
    }
  }
}
