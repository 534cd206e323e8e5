/*
 * Plays an update of the client while a page is open, by rewriting what the browser fetches, and
 * checks that people are led on or at least told in words. The rewriting begins when it is called,
 * so the tests load the old version first and take the routes off at the end.
 */
import type { Page } from '@playwright/test'
import { expect, test, untilLoadedAhead } from './fixture'

/** Puts another version in place of the one that is served: the same client under the same header, its files with other names. */
async function deployNextVersion(page: Page) {
  // Turns "main-AbCd1234.js" into "main-AbCd1234.next.js", in file names and in the texts that
  // mention them.
  const renamed = (text: string) => text.replaceAll(/(-[\w-]{8})\.(js|css)\b/g, '$1.next.$2')
  await page.route(({ pathname }) => !/^\/(?:api|files|proxy)\//.test(pathname), async (route) => {
    const url = new URL(route.request().url())
    // Old names are gone, as after a real update. New ones lose their ".next." again below,
    // because the server knows just the old.
    if (url.pathname.startsWith('/assets/') && /\.(?:js|css)$/.test(url.pathname) && !url.pathname.includes('.next.'))
      return route.fulfill({ status: 404 })
    url.pathname = url.pathname.replace('.next.', '.')
    const response = await route.fetch({ url: url.href })
    if (/html|javascript|css/.test(response.headers()['content-type'] ?? ''))
      return route.fulfill({ response, body: renamed(await response.text()) })
    return route.fulfill({ response })
  })
}

test('whoever has the old version open is led to the new one', async ({ signIn }) => {
  const page = await signIn('amy')
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  await deployNextVersion(page)
  await page.getByRole('link', { name: 'Settings' }).click()
  await expect(page.getByText('There is a newer version of your client available.')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Retry' })).toBeHidden()
  await page.getByRole('button', { name: 'Refresh' }).click()
  await expect(page.getByRole('heading', { name: 'Settings', exact: true })).toBeVisible()
  // The heading alone could come from the old files; this proves that renamed ones were loaded.
  expect(await page.evaluate(() => performance.getEntriesByType('resource').some(({ name }) => name.includes('.next.js')))).toBe(true)
  await page.unrouteAll({ behavior: 'wait' })
})

test('the old version still tells of what arrives', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  // Whatever the toast needs has to be there already, as its old file names answer 404 from here
  // on.
  await untilLoadedAhead(page)
  await deployNextVersion(page)
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Where are you, @amy?' })
  await expect(page.locator('.toast')).toContainText('Where are you')
  await page.unrouteAll({ behavior: 'wait' })
})

test('a header that belongs to another build ends in words, not in an empty page', async ({ signIn, refused }) => {
  const page = await signIn('amy')
  await page.route('/', async (route) => {
    const response = await route.fetch()
    // Drops the hash that ends a directive, so the browser refuses the inline code it allowed.
    const policy = response.headers()['content-security-policy']!
    await route.fulfill({ response, headers: { ...response.headers(), 'content-security-policy': policy.replace(/ 'sha256-[^']+'(?=;)/, '') } })
  })
  await page.reload()
  await expect(page.getByRole('alert')).toContainText('Pruffo could not be loaded')
  expect(refused.splice(0)).toHaveLength(1)
  // Must come before the link, which fetches the same page again.
  await page.unroute('/')
  await page.getByRole('link', { name: 'Refresh' }).click()
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
})
