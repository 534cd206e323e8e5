/*
 * Feeds the groups from one `groupRows` call into the next, since they are its only record of
 * where a row stood. Contents, order, unique ids and object identity are compared over growing,
 * shrinking and reordered lists.
 */
import type { ItemGroup } from './groupRows'
import { expect, it } from 'vitest'
import { groupRows } from './groupRows'

interface Row { id: string }

const row = (id: number): Row => ({ id: String(id) })
const rows = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => row(from + index))

it('leaves every row in its group while others come and go', () => {
  const first = rows(100, 109)
  const page = rows(110, 139)
  // Each step builds on the groups of the one before. Row 500 joins the group of 100 to 104, which
  // then holds six: the full size of five only stops rows without a home.
  const steps: { name: string, items: Row[] }[] = [
    { name: 'first page', items: first },
    { name: 'further page', items: [...first, ...page] },
    { name: 'live rows', items: [row(99), ...first, ...page] },
    { name: 'more live rows', items: [...rows(91, 99), ...first, ...page] },
    { name: 'one in the midst of a group', items: [...rows(91, 99), ...first.slice(0, 2), row(500), ...first.slice(2), ...page] },
    { name: 'some taken away', items: [...rows(91, 99), ...first.slice(3), ...page.slice(1, 20)] },
  ]
  let groups: ItemGroup<Row>[] = []
  for (const { name, items } of steps) {
    // Taken before `groups` is replaced; a row missing here is new and may stand in any group.
    const before = new Map(groups.flatMap(({ id, items }) => items.map(item => [item.id, id])))
    groups = groupRows(items, groups)
    expect(groups.flatMap(group => group.items), name).toEqual(items)
    expect(new Set(groups.map(({ id }) => id)).size, name).toBe(groups.length)
    for (const { id, items } of groups)
      expect(items.map(item => before.get(item.id) ?? id), name).toEqual(items.map(() => id))
  }
})

it('keeps the groups in which nothing changes, so that a further page costs only its own', () => {
  const items = rows(1, 600)
  const groups = groupRows(items, [])
  const grown = groupRows([...items, ...rows(601, 630)], groups)
  expect(grown.slice(0, groups.length).every((group, index) => group === groups[index])).toBe(true)
  // 600 rows make 120 groups of five and 30 more make 6, so 126 stays below 157.5.
  expect(grown.length).toBeLessThan(630 / 4)
})

it('gives a row that moved a group of its own', () => {
  const [a, b, c, d] = rows(1, 4) as [Row, Row, Row, Row]
  const groups = groupRows([c, a, b, d], groupRows([a, b, c, d], []))
  expect(groups.flatMap(group => group.items)).toEqual([c, a, b, d])
  expect(new Set(groups.map(({ id }) => id)).size).toBe(groups.length)
})
