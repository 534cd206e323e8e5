/*
 * Opens two pages, one whose stored menu is filled and then reloaded, the other with cloned
 * anchors put straight into its DOM. Both click between the same two addresses, so the ratio shows
 * what the client's own links cost beyond the sheer number of anchors.
 */
import type { Bench, Measure, OpenPage } from './bench'
import { busyTime, inTurn, timeOfNotes } from './bench'

const count = 1000
const navigations = 10

/** A navigation while the menu has a thousand links that mark the present page, and while it has as many bare anchors. */
export const links: Measure = async (bench) => {
  const client = await openWithLinks(bench)
  const yardstick = await openWithAnchors(bench)
  const times = await inTurn(5, () => timeOfNavigation(client), () => timeOfNavigation(yardstick))
  await client.close()
  await yardstick.close()
  return [{ what: `A navigation with ${count} links ÷ with plain anchors`, ...times, unit: 'ms', most: 2 }]
}

async function openWithLinks(bench: Bench): Promise<OpenPage> {
  const opened = await bench.open('/')
  await opened.page.evaluate((count) => {
    const { id } = JSON.parse(localStorage.account)
    // The key holds the account's id, so an account must be stored by now. The reload afterwards
    // starts the client with this menu.
    localStorage.setItem(`panvex::base::${id}`, JSON.stringify({ menu: ['notifications', ...Array.from({ length: count }).fill('favorites')] }))
  }, count)
  await opened.page.reload()
  await timeOfNotes(opened, 10)
  return opened
}

async function openWithAnchors(bench: Bench): Promise<OpenPage> {
  const opened = await bench.open('/')
  await timeOfNotes(opened, 10)
  await opened.page.getByRole('navigation').getByRole('link', { name: 'Favorites' }).first().evaluate((link, count) => {
    // Clones don't carry over listeners added to the original; with that one counted, 999 of them
    // make 1,000.
    link.after(...Array.from({ length: count - 1 }, () => link.cloneNode(true)))
  }, count)
  return opened
}

async function timeOfNavigation(opened: OpenPage): Promise<number> {
  await opened.page.bringToFront()
  const time = await busyTime(opened, () => opened.page.evaluate(async (navigations) => {
    const find = (path: string) => document.querySelector<HTMLElement>(`nav a[href="${path}"]`)!
    for (let index = 0; index < navigations; index++) {
      // Index 0 opens the settings, index 1 the notifications: each click leads somewhere other
      // than the one before.
      find(index % 2 ? '/my/notifications' : '/settings').click()
      await new Promise(resolve => setTimeout(resolve, 150))
    }
  }, navigations))
  return time / navigations
}
