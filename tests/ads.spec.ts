/*
 * Runs a browser against a test instance to see where ads show, how people turn them down, and
 * what the staff's preview makes of an address. For outside networks a small local server hands
 * out scripts: a test first fills the shared `scripts` record, then opens the page, and the server
 * looks the path up when the request comes. Those scripts write what they could reach into their
 * own frame, where the test reads it. The last test goes without a network and collects the
 * requests that leave the instance.
 */
import type { AddressInfo } from 'node:net'
import { once } from 'node:events'
import { createServer } from 'node:http'
import { expect, test } from './fixture'

test.use({ instanceOptions: { sample: true } })

test('the instance\'s ads show in their places, and people say which they want to see less, or that they want none', async ({ instance, signIn }) => {
  const post = `/gallery/${[...instance.world.db.galleryPosts][0]!.id}`
  const page = await signIn('mira')
  // A slot draws once, from what is known of the instance by then.
  await page.waitForFunction(() => localStorage.instance?.includes('boats'))
  await page.goto(post)
  const picture = page.getByRole('img', { name: 'Ads' })
  const seen = await picture.getAttribute('src')
  expect(seen).toMatch(/boats|concert/)
  // Which ad comes first isn't fixed, so the expected one is derived: if the first address holds
  // 'boats', the next must match /concert/, otherwise /boats/.
  const other = seen!.includes('boats') ? /concert/ : /boats/
  const openMenu = () => page.getByRole('button', { name: 'About', exact: true }).click()
  const showLess = page.getByRole('button', { name: 'Show this ad less often' })

  await openMenu()
  await showLess.click()
  await expect(picture).toHaveAttribute('src', other)
  // The choice has to outlive the page, not just the drawn slot.
  await page.reload()
  await expect(picture).toHaveAttribute('src', other)
  await openMenu()
  await showLess.click()
  // One of them shows all the same, as there is no other left.
  await openMenu()
  // This text shows that the menu is open. Without it the next line would also pass on a closed
  // menu.
  await expect(page.getByText('Ads by')).toBeVisible()
  await expect(showLess).toBeHidden()

  await page.goto('/settings/general')
  await page.getByText('Show ads').click()
  await page.getByRole('button', { name: 'OK' }).click()
  await page.goto(post)
  // The share button tells that the post has been drawn, and only then does a missing picture mean
  // anything.
  await expect(page.getByRole('button', { name: 'Share with pruff' })).toBeVisible()
  await expect(picture).toBeHidden()
})

test('the staff sees an ad as it will be, and an address that isn\'t one leads nowhere', async ({ instance, signIn }) => {
  instance.addUser({ username: 'staff', isModerator: true })
  const page = await signIn('staff', { path: '/admin/ads' })
  await page.getByRole('button', { name: 'Add' }).click()
  const ad = page.locator('section').filter({ has: page.getByRole('textbox', { name: 'Memo' }) }).first()
  const picture = ad.getByRole('img', { name: 'Ads' })
  // Names match in part, so 'URL' finds 'Image URL' too; the first is the ad's target.
  await ad.getByRole('textbox', { name: 'URL' }).first().fill(`${instance.url}/explore`)
  await ad.getByRole('textbox', { name: 'Image URL' }).fill(`${instance.url}/sample/sea.webp`)
  // Nothing has been saved: the preview follows the fields as they are typed.
  await expect(ad.getByRole('link')).toHaveAttribute('href', `${instance.url}/explore`)
  await expect(picture).toHaveCSS('height', '200px')
  await ad.getByRole('radio', { name: 'horizontal', exact: true }).press('Space')
  await expect(picture).toHaveCSS('height', '80px')

  // With a bad target the picture stays and only its link goes; with a bad image address the
  // picture goes too.
  await ad.getByRole('textbox', { name: 'URL' }).first().fill('javascript:alert(1)')
  await expect(picture).toBeVisible()
  await expect(ad.getByRole('link')).toHaveCount(0)
  await ad.getByRole('textbox', { name: 'Image URL' }).fill('javascript:alert(1)')
  await expect(picture).toHaveCount(0)
})

test.describe('with an ad network', () => {
  /** by path */
  let scripts: Record<string, string> = {}

  // A server, since a browser may give the frames a process of their own, whose requests nobody can answer in its place.
  test.use({
    // eslint-disable-next-line no-empty-pattern -- Playwright reads there which fixtures it needs
    instanceOptions: async ({}, use) => {
      // The query is cut off before the look-up. An empty script, as for '/test', still gets 200,
      // since only a path without an entry counts as missing.
      const server = createServer(({ url }, response) => {
        const script = scripts[url!.split('?')[0]!]
        response.writeHead(script === undefined ? 404 : 200, { 'Content-Type': 'text/javascript', 'Access-Control-Allow-Origin': '*' }).end(script)
      }).listen(0, '127.0.0.1')
      // Port 0 lets the system choose, so the port can be read only once the server listens.
      await once(server, 'listening')
      const network = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
      // The client's name would end a script element if it were written into one as it is; the
      // test expects it back as plain text. The server runs until `use` returns.
      await use({ settings: { adClient: 'ca-</script><b>', adSlot: 'slot', adLoaderUrl: `${network}/loader.js`, adDisplayUrl: `${network}/display.js`, adTestUrl: `${network}/test` } })
      server.close()
    },
  })

  test('its scripts fill their frames, and see neither the client\'s page nor its storage', async ({ signIn }) => {
    const page = await signIn('amy')
    // What it finds out it draws as its ad.
    const look = `(() => {
      const attempt = get => { try { return get() ? 'open' : 'empty' } catch { return 'shut' } }
      return [attempt(() => localStorage), attempt(() => parent.document), attempt(() => document.cookie), origin].join(' ')
    })()`
    scripts = {
      '/loader.js': `window.adsbygoogle = { push() { const ad = document.querySelector('ins'); ad.textContent = ad.dataset.adClient + ': ' + ${look}; ad.dataset.adStatus = 'filled' } }`,
      '/display.js': `document.currentScript.parentNode.append(google_ad_slot + ': ' + ${look})`,
      '/test': '',
    }
    await page.goto('/settings/webview-ads-test')

    // Sections may lie in each other, and the last match in document order is the innermost.
    const section = (heading: string) => page.locator('section').filter({ has: page.getByRole('heading', { name: heading }) }).last()
    // Each of the three attempts throws in a frame without an origin of its own, and `origin`
    // reads 'null' there.
    const found = 'shut shut shut null'
    await expect(section('Inline WebView Ad').frameLocator('iframe').locator('ins')).toHaveText(`ca-</script><b>: ${found}`)

    await page.getByRole('button', { name: 'Run Integration Test' }).click()
    await expect(page.getByRole('status').filter({ hasText: 'PASSED' })).toBeVisible()
    await page.getByRole('button', { name: 'Create Feed with Ads' }).click()
    const ads = section('Feed Ads').locator('iframe')
    await expect(ads).toHaveCount(3)
    for (const index of [0, 1, 2])
      await expect(ads.nth(index).contentFrame().locator('body')).toContainText(`slot_${index}: ${found}`)
  })

  test('an ad that doesn\'t come leaves no gap', async ({ signIn }) => {
    const page = await signIn('amy')
    // With no entries the server answers each path with 404.
    scripts = {}
    await page.goto('/settings/webview-ads-test')
    await expect(page.getByRole('heading', { name: 'Inline WebView Ad' })).toBeVisible()
    await expect(page.getByText('Loading...', { exact: true })).toBeHidden()
    await expect(page.locator('iframe')).toHaveCount(0)
  })
})

test('without an ad network nothing is asked outside', async ({ instance, signIn }) => {
  const page = await signIn('mira')
  const outside: string[] = []
  // Addresses such as data: or blob: ask nobody, so only those that begin with http are collected.
  page.on('request', request => !request.url().startsWith(instance.url) && request.url().startsWith('http') && outside.push(request.url()))
  await page.goto('/settings/webview-ads-test')
  for (const name of ['Run Integration Test', 'Create Test Ad', 'Create Sync Ad', 'Create Feed with Ads'])
    await page.getByRole('button', { name }).click()
  await expect(page.getByText('Integration test FAILED')).toBeVisible()
  // The last results have to be on the page before the empty list of requests says anything.
  await expect(page.getByText('Feed Item 10')).toBeVisible()
  await expect(page.locator('iframe')).toHaveCount(0)
  expect(outside).toEqual([])
})
