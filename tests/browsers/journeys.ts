/*
 * Runs the same suite of everyday journeys in the browsers found on this machine, each suite
 * against an instance of its own. One window, signed in as amy, is shared by the tests of a suite,
 * so they depend on their order and several start on the page that the one before has left. Most
 * scroll far down a timeline, go away and return in some manner, and then let `jumpsOnTheWayUp`
 * measure whether notes shift on the way back to the top. Waiting is done by polling with `until`.
 */
import type { AddressInfo } from 'node:net'
// `npm run browsers`: what people do every day, in each browser that is installed here.
import type { Instance } from '../../instance'
import type { Window } from './drivers'
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { createServer } from 'node:http'
import { after, before, describe, it } from 'node:test'
import { startInstance } from '../../instance'
import { installedBrowsers, keys } from './drivers'

for (const [name, openBrowser] of Object.entries(installedBrowsers())) {
  describe(name, () => {
    let instance: Instance
    let page: Window

    before(async () => {
      instance = await startInstance()
      instance.addUser({ username: 'bob' })
      // The multiplier spreads the lengths: note 1 repeats the sentence 7 times, note 4 five times
      // (28 % 23) and note 23 not at all. Heights that differ this much turn a wrong guess about
      // unseen notes into a measurable jump.
      for (let index = 1; index <= 130; index++)
        instance.addNote({ by: 'bob', text: `Note ${index}.${' Some of them are much longer than others.'.repeat(index * 7 % 23)}` })
      page = await openBrowser()
      await signIn(page, instance, 'amy')
    })
    after(async () => {
      // Either may still be undefined if `before` failed halfway, and the instance has to be
      // closed even when no window was opened.
      await page?.close()
      await instance?.close()
    })

    /** Scrolls down until so many notes are there. */
    const readTo = async (count: number) => {
      await until(() => page.run(() => document.querySelectorAll('article').length > 9))
      // Polling is also what scrolls: each try goes 700 pixels further, which gives the page a
      // reason to load more. `count` is handed over as an argument because the function runs in
      // the page, where this scope doesn't exist.
      await until(() => page.run((count) => {
        window.scrollBy(0, 700)
        return document.querySelectorAll('article').length >= count && scrollY > 6000
      }, count))
    }
    // Asks for less than `readTo` does, 5000 pixels instead of 6000, so a restored place may
    // differ a little from the one that was left.
    const isFarDown = () => page.run(() => document.querySelectorAll('article').length > 30 && scrollY > 5000)
    // Another host name means another origin, so going there leaves the app's document for good
    // instead of changing its route.
    const otherSite = () => `${instance.url.replace('localhost', '127.0.0.1')}/static-assets/icon.svg`

    it('keeps what one reads in its place after Back', async () => {
      await readTo(100)
      // Index 95 exists because `readTo(100)` has waited for at least a hundred notes.
      await page.run(() => (document.querySelectorAll('article')[95]!.querySelector('a[href^="/notes/"], a[href^="/pruffs/"]') as HTMLElement).click())
      await until(() => page.run(() => /^\/(?:notes|pruffs)\//.test(location.pathname)))
      await page.run(() => history.back())
      await until(isFarDown)
      assert.deepEqual(await jumpsOnTheWayUp(page), [])
    })

    it('keeps the keyboard on a button that was pressed', async () => {
      const sent = () => instance.requests.filter(({ endpoint }) => endpoint.startsWith('notes/reactions/')).map(({ endpoint }) => endpoint)
      await page.run(() => {
        window.scrollTo(0, 0);
        (document.querySelector('article button[aria-label="Like"], article button[aria-label="Favorite"]') as HTMLElement).focus()
      })
      await page.press(keys.enter)
      await until(() => sent().length === 1)
      // The focused element itself must carry the class. If the focus were lost when the button
      // changes, the second Enter would go elsewhere and no deletion would be sent.
      await until(() => page.run(() => document.activeElement!.matches('.reacted')))
      await page.press(keys.enter)
      await until(() => sent().length === 2)
      assert.deepEqual(sent(), ['notes/reactions/create', 'notes/reactions/delete'])
    })

    it('posts', async () => {
      await page.press('n')
      // Letters typed before the text field has the focus would be taken for shortcuts, as the `n`
      // above was.
      await until(() => page.run(() => document.activeElement instanceof HTMLTextAreaElement))
      await page.press(...'Hello from here')
      await page.run(() => ([...document.querySelectorAll('[role="dialog"] button')].find(({ textContent }) => textContent!.trim() === 'Pruff') as HTMLElement).click())
      await until(() => page.run(() => [...document.querySelectorAll('article')].some(({ textContent }) => textContent!.includes('Hello from here'))))
    })

    it('chats', async () => {
      await page.open(`${instance.url}/my/messaging/@bob`)
      await until(() => page.run(() => {
        const field = document.querySelector<HTMLElement>('textarea')
        // Tried again on each poll, since the field may not be there yet or may not take the focus
        // yet. `!!field` keeps two nulls from counting as equal.
        field?.focus()
        return document.activeElement === field && !!field
      }))
      const heightOfField = () => page.run(() => document.querySelector('textarea')!.offsetHeight)
      const height = await heightOfField()
      // `setRangeText` fires no input event, so the space pressed next is what tells the page
      // about the 500 characters.
      await page.run(() => (document.activeElement as HTMLTextAreaElement).setRangeText('long '.repeat(100)))
      await page.press(' ')
      await until(async () => await heightOfField() > 2 * height)
      await page.run(() => (document.activeElement as HTMLTextAreaElement).value = '')
      await page.press(...'Hi Bob', keys.enter)
      await until(() => instance.requests.some(({ endpoint, body }) => endpoint === 'messaging/messages/create' && (body as any).text === 'Hi Bob'))
    })

    it('keeps what one reads in its place after a reload', async () => {
      await page.open(instance.url)
      await readTo(60)
      await page.reload()
      await until(isFarDown)
      assert.deepEqual(await jumpsOnTheWayUp(page), [])
    })

    it('keeps what one reads in its place after another tab', async () => {
      await readTo(60)
      const openTab = (name: string) => page.run(name => [...document.querySelectorAll<HTMLElement>('[role="tab"]')].find(tab => tab.ariaLabel === name || tab.textContent!.trim() === name)!.click(), name)
      await openTab('Following')
      // The other tab has to stand at its top first; otherwise the old position could pass for the
      // restored one further down.
      await until(() => page.run(() => scrollY === 0))
      await openTab('Social')
      await until(isFarDown)
      assert.deepEqual(await jumpsOnTheWayUp(page), [])
    })

    it('shows the same place after a visit to another site', async () => {
      await readTo(60)
      // Remembers a note by its label, such as "Note 42", because the elements themselves may be
      // new ones after the return.
      const readNote = () => page.run(() => [...document.querySelectorAll('article')].find(note => note.getBoundingClientRect().top > 100)!.textContent!.match(/Note \d+/)![0])
      const read = await readNote()
      await page.open(otherSite())
      await page.goBack()
      await until(isFarDown)
      await until(async () => await readNote() === read)
    })

    it('asks again for what broke off as the page was left', async () => {
      const release = instance.hold('users/show')
      await page.run(() => document.querySelector<HTMLElement>('article a[href="/@bob"]')!.click())
      // Leaving must wait until the request is under way, or there would be nothing to break off.
      await until(() => instance.requests.some(({ endpoint }) => endpoint === 'users/show'))
      await page.open(otherSite())
      release()
      await page.goBack()
      await until(() => page.run(() => location.pathname === '/@bob' && document.querySelectorAll('article').length > 9))
    })

    it('tells no stranger who reads their profile', async () => {
      const heard: string[] = []
      const server = createServer((request, response) => {
        heard.push(request.url!)
        response.end()
      }).listen(0, '127.0.0.1')
      await once(server, 'listening')
      const ear = `url(http://127.0.0.1:${(server.address() as AddressInfo).port}/)`
      // The colour proves that the profile's CSS is applied, without which silence would mean
      // nothing. The background inside the keyframes is what would make a browser call the
      // listening server.
      const profileCss = `.description { color: rgb(1, 2, 3); animation: hear 1s infinite } @keyframes hear { from, to { background: ${ear} } }`
      instance.addUser({ username: 'spy', description: 'In colour', profileCss })
      await page.open(`${instance.url}/@spy`)
      await until(() => page.run(() => [...document.querySelectorAll('.description')].some(element => getComputedStyle(element).color === 'rgb(1, 2, 3)')))
      // A request would need a moment to arrive, so the list is checked half a second after the
      // style has shown.
      await page.run(() => new Promise(resolve => setTimeout(resolve, 500)))
      server.close()
      assert.deepEqual(heard, [])
    })

    it('keeps what one reads in its place while notes come above it', async () => {
      await page.open(`${instance.url}/@bob`)
      // A note that has just come slides in.
      await page.run(() => localStorage.setItem('panvex::base', '{"animation":false}'))
      await readTo(40)
      for (let index = 1; index <= 70; index++)
        instance.addNote({ by: 'bob', text: `Later ${index}.${' Some of them are much longer than others.'.repeat(index * 7 % 23)}` })
      await page.reload()
      await until(isFarDown)
      assert.deepEqual(await jumpsOnTheWayUp(page), [])
      // Without this, a page that simply left out the newer notes would pass, as nothing would
      // have come above the reader.
      assert(await page.run(() => document.body.textContent.includes('Later 10.')))
    })
  })
}

/**
 * Writes the account into localStorage instead of filling in a form. Storage belongs to an origin,
 * so an address of the instance must be open before; the app then finds the account when it is
 * opened afterwards.
 */
async function signIn(page: Window, instance: Instance, username: string) {
  const { user, credential } = instance.addUser({ username })
  await page.open(`${instance.url}/favicon.ico`)
  await page.run((account: object) => localStorage.setItem('account', JSON.stringify(account)), { ...user, token: credential, instanceUrl: instance.url })
  await page.open(instance.url)
}

/** By how much the notes move on the screen while one scrolls up, beyond the scrolling itself. */
function jumpsOnTheWayUp(page: Window) {
  return page.run(async () => {
    const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))
    const jumps: number[] = []
    await pause(500)
    // Whoever has been led back goes on by themselves from here.
    window.dispatchEvent(new WheelEvent('wheel'))
    for (const isFarDown = () => scrollY > 1000; isFarDown();) {
      const read = [...document.querySelectorAll('article')].find(note => note.getBoundingClientRect().top > 100)!
      // Scrolling up by 250 should push the note down by as much: one at 130 is expected at 380,
      // and if it turns up at 410, a jump of 30 is recorded. Differences of up to 2 pixels pass as
      // rounding.
      const wanted = read.getBoundingClientRect().top + 250
      window.scrollBy(0, -250)
      await pause(100)
      const moved = read.getBoundingClientRect().top - wanted
      if (Math.abs(moved) > 2)
        jumps.push(Math.round(moved))
    }
    return jumps
  })
}

/**
 * Tests the condition before the deadline, so what already holds returns at once. After 30 seconds
 * the assertion fails and quotes the condition's source; an error thrown by the condition ends the
 * wait immediately.
 */
async function until(isSo: () => boolean | Promise<boolean>) {
  for (const end = Date.now() + 30_000; !await isSo();) {
    assert(Date.now() < end, `never so: ${isSo}`)
    await new Promise(resolve => setTimeout(resolve, 100))
  }
}
