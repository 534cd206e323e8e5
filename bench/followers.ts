import type { Measure } from './bench'
import { newId } from '../instance/ids'
import { median } from './bench'
import { loadItems } from './list'

const firstPage = 20
const furtherPage = 30
const card = '.people > *'

/** Each further page is longer to look at, but not to add. */
export const followers: Measure = async ({ instance, open }) => {
  const { user } = instance.addUser({ username: 'beloved' })
  for (let index = 0; index < firstPage + 10 * furtherPage; index++) {
    const follower = instance.addUser({ username: `admirer${index}`, description: `Number **${index}** of many :otter:`, bannerUrl: '/sample/dawn.webp' })
    instance.world.db.follows.add({ id: newId(), fromId: follower.user.id, toId: user.id })
  }
  const times: { second: number, tenth: number }[] = []
  for (let run = 0; run < 5; run++) {
    const opened = await open('/@beloved/followers')
    await opened.page.locator(card).first().waitFor()
    const pages = await loadItems(opened, firstPage + 9 * furtherPage, card, '/users/followers')
    times.push({ second: pages[0]!, tenth: pages[8]! })
    await opened.close()
  }
  return [{
    what: 'The tenth page of followers ÷ the second',
    client: median(times.map(({ tenth }) => tenth)),
    yardstick: median(times.map(({ second }) => second)),
    unit: 'ms',
    most: 1.3,
  }]
}
