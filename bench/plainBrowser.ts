import type { ChildProcess } from 'node:child_process'
import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { WebSocket } from 'ws'
import { findChromium } from '../scripts/chromium.mjs'

/**
 * A browser with nothing but the wish to know how long a page takes. Playwright also wants to hear of each request
 * which code has sent it: keeping account of that slows down the start of a client, and a page without code not at all.
 */
export class PlainBrowser {
  private lastId = 0
  private readonly waiting = new Map<number, (answer: any) => void>()

  private constructor(private readonly process: ChildProcess, private readonly folder: string, private readonly socket: WebSocket) {
    socket.on('message', (data) => {
      const { id, result, error } = JSON.parse(String(data))
      this.waiting.get(id)?.(result ?? Promise.reject(new Error(error?.message)))
      this.waiting.delete(id)
    })
  }

  static async launch(): Promise<PlainBrowser> {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'))
    const flags = ['--headless', '--no-sandbox', '--hide-scrollbars', '--window-size=1280,900', '--remote-debugging-port=0', `--user-data-dir=${folder}`]
    const browser = spawn(findChromium()!, flags, { stdio: ['ignore', 'ignore', 'pipe'] })
    for await (const line of createInterface(browser.stderr!)) {
      const [address] = /ws:\S+/.exec(line) ?? []
      if (!address)
        continue
      const socket = new WebSocket(address)
      await new Promise(resolve => socket.on('open', resolve))
      return new PlainBrowser(browser, folder, socket)
    }
    throw new Error('The browser doesn\'t start.')
  }

  /** A profile of its own. Its pages run the script before their own ones. */
  async openProfile(script: string): Promise<PlainProfile> {
    const { browserContextId } = await this.send('Target.createBrowserContext')
    return new PlainProfile(this, browserContextId, script)
  }

  send(method: string, params: object = {}, sessionId?: string): Promise<any> {
    const id = ++this.lastId
    this.socket.send(JSON.stringify({ id, method, params, sessionId }))
    return new Promise(resolve => this.waiting.set(id, resolve))
  }

  close(): void {
    this.process.once('exit', () => rmSync(this.folder, { recursive: true, force: true, maxRetries: 5 }))
    // What was started may be a script that starts the browser: killing that would leave the browser behind.
    void this.send('Browser.close')
  }
}

class PlainProfile {
  constructor(private readonly browser: PlainBrowser, private readonly browserContextId: string, private readonly script: string) {}

  /** Opens an address in a new page and gives what the expression comes to there. */
  async visit(url: string, expression: string, slowdown = 1): Promise<any> {
    const { browserContextId } = this
    const { targetId } = await this.browser.send('Target.createTarget', { url: 'about:blank', browserContextId })
    const { sessionId } = await this.browser.send('Target.attachToTarget', { targetId, flatten: true })
    await this.browser.send('Page.enable', {}, sessionId)
    await this.browser.send('Page.addScriptToEvaluateOnNewDocument', { source: this.script }, sessionId)
    await this.browser.send('Emulation.setCPUThrottlingRate', { rate: slowdown }, sessionId)
    await this.browser.send('Page.navigate', { url }, sessionId)
    const { result } = await this.browser.send('Runtime.evaluate', { expression, awaitPromise: true }, sessionId)
    await this.browser.send('Target.closeTarget', { targetId })
    return result.value
  }

  async close(): Promise<void> {
    await this.browser.send('Target.disposeBrowserContext', { browserContextId: this.browserContextId })
  }
}
