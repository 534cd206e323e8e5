/*
 * Times how long further pages of a list of followers take as the list grows. It gives one user
 * 320 followers, opens their list afresh five times, and sets the tenth page against the second by
 * the medians of these runs.
 */
import type { Measure, Run } from './bench'
import { newId } from '../instance/ids'
import { medianOf } from './bench'
import { loadItems } from './list'

const firstPage = 20
const furtherPage = 30
const list = '.people'
const card = '.people > *'

/** Each further page is longer to look at, but not to add. */
export const followers: Measure = async ({ instance, open }) => {
  const { user } = instance.addUser({ username: 'beloved' })
  for (let index = 0; index < firstPage + 10 * furtherPage; index++) {
    const follower = instance.addUser({ username: `admirer${index}`, description: `Number **${index}** of many :otter:`, bannerUrl: '/sample/dawn.webp' })
    instance.world.db.follows.add({ id: newId(), fromId: follower.user.id, toId: user.id })
  }
  const times: Run[] = []
  for (let run = 0; run < 5; run++) {
    const opened = await open('/@beloved/followers')
    await opened.page.locator(card).first().waitFor()
    // The target is 20 + 9 × 30 = 290 cards. The first page comes with the opening, so `pages[0]`
    // is the second and `pages[8]` the tenth.
    const pages = await loadItems(opened, firstPage + 9 * furtherPage, card, list, '/users/followers')
    times.push({ client: pages[8]!, yardstick: pages[0]! })
    await opened.close()
  }
  return [{ what: 'The tenth page of followers ÷ the second', ...medianOf(times), unit: 'ms', most: 1.3 }]
}
