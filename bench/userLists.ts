/*
 * Times the overview of lists and the page of a single list, with many members and with few. Both
 * sides use the same ten lists, which are refilled before each visit and deleted at the end.
 */
import type { Bench, Measure } from './bench'
import { newId } from '../instance/ids'
import { inTurn } from './bench'

/** Names don't wait for faces, and people off screen cost little. */
export const userLists: Measure = async (bench) => {
  const { instance } = bench
  const { lists, people } = instance.world.db
  const ownerId = people.find(({ username }) => username === 'reader')!.id
  const members = Array.from({ length: 500 }, (_, index) => instance.addUser({ username: `listed${index}`, name: `Number ${index}` }).user.id)
  const made = Array.from({ length: 10 }, (_, index) => lists.add({ id: newId(), name: `List ${index}`, ownerId, userIds: [] }))

  // The number of rows has to fit the page: the overview has ten, whatever the size of its lists,
  // while a single list has one for each member.
  const timeWith = (size: number, path: string, rows: number) => () => {
    made.forEach(list => list.userIds = members.slice(0, size))
    return timeToRows(bench, path, rows)
  }
  const overview = await inTurn(7, timeWith(500, '/my/lists', 10), timeWith(5, '/my/lists', 10))
  const one = `/my/lists/${made[0]!.id}`
  const single = await inTurn(5, timeWith(500, one, 500), timeWith(50, one, 50))
  made.forEach(({ id }) => lists.delete(id))
  return [
    { what: 'Ten lists with 500 members each ÷ with 5', ...overview, unit: 'ms', most: 1.2 },
    { what: 'A list with 500 members ÷ with 50', ...single, unit: 'ms', most: 10 },
  ]
}

/** Milliseconds from the navigation until so many rows stand on the page. */
async function timeToRows({ open }: Bench, path: string, count: number): Promise<number> {
  const { page, close } = await open(path)
  // The condition gives false until there are enough rows, and then the time itself, which ends
  // the waiting and comes back as its result.
  const time = await page.waitForFunction(count => document.querySelectorAll('main li').length >= count && performance.now(), count)
  const found = await time.jsonValue() as number
  await close()
  return found
}
