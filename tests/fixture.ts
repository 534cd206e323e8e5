import type { BrowserContext, BrowserContextOptions, Page } from '@playwright/test'
import type { Instance, InstanceOptions } from '../instance'
import type { PersonDraft } from '../instance/users/people'
import { test as base, expect } from '@playwright/test'
import { startInstance } from '../instance'

export { expect }

interface WindowOptions extends BrowserContextOptions {
  /** where the page begins */
  path?: string
  /** preferences of the device, where they differ from the tests' usual ones */
  preferences?: Record<string, unknown>
  /** further entries of local storage: texts as they are, all else as JSON */
  stored?: Record<string, unknown>
}

interface Fixtures {
  /** How the test's instance is started: `test.use({ instanceOptions: { sample: true } })`. */
  instanceOptions: InstanceOptions
  instance: Instance
  /** What the pages' own policy has refused. It fails the test, unless that takes it out. */
  refused: string[]
  /** Opens the client without an account. */
  visit: (options?: WindowOptions) => Promise<Page>
  /** Opens the client as somebody, who joins the instance first if need be. Each call is a browser of its own. */
  signIn: (username: string, options?: WindowOptions & { profile?: Omit<PersonDraft, 'username'> }) => Promise<Page>
}

/** Whether the page's policy stopped something, other than what the staff wrote and the client is about to clean. */
const isRefusal = (text: string) => text.includes('Content Security Policy') && !text.startsWith('Executing inline event handler')

export const test = base.extend<Fixtures>({
  instanceOptions: [{}, { option: true }],

  instance: async ({ instanceOptions }, use) => {
    const instance = await startInstance({ port: 0, ...instanceOptions })
    await use(instance)
    await instance.close()
    expect(instance.crashes, 'mistakes of the instance').toEqual([])
  },

  // eslint-disable-next-line no-empty-pattern -- Playwright reads there which fixtures it needs
  refused: async ({}, use) => {
    const refused: string[] = []
    await use(refused)
    expect(refused, 'what the pages\' own policy refused').toEqual([])
  },

  visit: async ({ browser, instance, refused }, use) => {
    const contexts: BrowserContext[] = []
    const uncaught: Error[] = []

    await use(async ({ path = '/', preferences, stored, ...options } = {}) => {
      const entries = {
        'panvex::base': { serverDisconnectedBehavior: 'nothing', ...preferences },
        ...stored,
      }
      const localStorage = Object.entries(entries).map(([name, value]) => ({ name, value: typeof value === 'string' ? value : JSON.stringify(value) }))
      const context = await browser.newContext({
        baseURL: instance.url,
        storageState: { cookies: [], origins: [{ origin: instance.url, localStorage }] },
        ...options,
      })
      contexts.push(context)
      context.on('weberror', error => uncaught.push(error.error()))
      context.on('console', message => isRefusal(message.text()) && refused.push(message.text()))
      const page = await context.newPage()
      await page.goto(path)
      return page
    })

    await Promise.all(contexts.map(context => context.close()))
    expect(uncaught, 'uncaught errors of the pages').toEqual([])
  },

  signIn: async ({ instance, visit }, use) => {
    await use(async (username, { profile, stored, ...options } = {}) => {
      const { user, credential } = instance.signIn(username) ?? instance.addUser({ username, ...profile })
      return visit({
        ...options,
        stored: {
          account: { ...user, token: credential, instanceUrl: instance.url },
          accounts: [{ id: user.id, token: credential, instanceUrl: instance.url }],
          ...stored,
        },
      })
    })
  },
})

/** Waits for the last piece of code that is loaded before anybody needs it. */
export async function untilLoadedAhead(page: Page): Promise<void> {
  await expect.poll(() => page.evaluate(() => performance.getEntriesByType('resource').some(({ name }) => /OvAutocomplete-.*js$/.test(name)))).toBe(true)
}
