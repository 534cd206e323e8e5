/*
 * Runs the paged list against a pretend server and checks which rows it shows after paging, live
 * rows, outages and edits. The server is the mocked request function, which answers from `rows`,
 * so a test changes what the server has by changing that array and then calls the list. `listOf`
 * builds a list with a reader's view whose parts a test can replace, and hands back shortcuts to
 * compare plain numbers. `rows` and the mock are shared and set up anew before each test; single
 * answers queued with the `Once` methods are used before the usual one.
 */
import type { ReaderView } from './useListItems'
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, shallowRef, watch } from 'vue'
import { apiRequest } from '@/core/api/request'
import { afterNextFrame } from '@/core/nextFrame'
import { usePagedList } from './usePagedList'

/**
 * Hoisted because `vi.mock` is moved above the imports and its factory uses this. It is recognised
 * by identity, so another error with the same message still counts as one worth a retry.
 */
const gone = vi.hoisted(() => new Error('gone'))
vi.mock('@/core/api/request', () => ({ apiRequest: vi.fn(), isRefusedForGood: (error: unknown) => error === gone }))

interface Fields { limit: number, untilId?: string, sinceId?: string, offset?: number }
interface Row { id: string, text?: string }

const request = vi.mocked(apiRequest as unknown as (endpoint: string, fields: Fields) => Promise<unknown>)

/** A server that holds rows, newest first. */
let rows: Row[]
/**
 * Ids are padded because they are compared as strings: '00099' < '00100' holds, while '99' < '100'
 * does not.
 */
const row = (number: number): Row => ({ id: String(number).padStart(5, '0') })
const ids = (list: readonly { id: string }[]) => list.map(({ id }) => Number(id))
/**
 * Counts down and includes both ends, like the server's newest-first order: `range(100, 91)` gives
 * ten numbers.
 */
const range = (from: number, to: number) => Array.from({ length: from - to + 1 }, (_, index) => from - index)

beforeEach(() => {
  rows = range(100, 1).map(row)
  // The reset also drops answers queued by an earlier test and not used there, which would
  // otherwise be given to the next one.
  request.mockReset().mockImplementation(async (_, { limit, untilId, sinceId, offset = 0 }) => {
    // The rows next above `sinceId` are wanted, not the newest, and they come oldest first: after
    // '00004' with a limit of 3 the slice gives 7, 6, 5, and the answer is 5, 6, 7.
    if (sinceId)
      return rows.filter(({ id }) => id > sinceId).slice(-limit).reverse()
    // The border itself is left out, and it need not exist any more, since ids are compared rather
    // than looked up.
    const older = untilId ? rows.filter(({ id }) => id < untilId) : rows
    return older.slice(offset, offset + limit)
  })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

type Options = Omit<Parameters<typeof usePagedList<'i/notifications'>>[0], 'endpoint' | 'params'> & { params?: any }

/**
 * The view stands for somebody at the top of the list unless a test says otherwise. An effect
 * scope takes the place of a component, so that the watcher and the clean-up of the list have an
 * owner.
 */
function listOf(options: Options = {}, view: Partial<ReaderView> = {}) {
  const queueLengths: number[] = []
  // Holds the callback that waits for the top. Stopping puts an empty function back, so scrolling
  // up afterwards does nothing.
  let toTop = () => {}
  const paged = effectScope().run(() => usePagedList({ endpoint: 'i/notifications', ...options }, {
    showsNewest: () => true,
    whenNewestShows: (callback) => {
      toTop = callback
      return () => toTop = () => {}
    },
    displayLimit: () => 30,
    isRead: () => true,
    addAbove: add => add(),
    ...view,
  }))!
  // Without the synchronous flush, several changes within one tick would be recorded as one.
  watch(paged.items.queueLength, length => queueLengths.push(length), { flush: 'sync' })
  const prepend = (item: Row) => paged.list.prepend(item as never)
  const { items, pages: { next, loadMore } } = paged
  // Reads `items.shown` rather than `drawn`: the latter follows only with the next animation frame
  // after a live row, so tests would have to wait for it.
  return { ...paged, prepend, next, loadMore, queueLengths, scrollToTop: () => toTop(), current: () => items.shown, shown: () => ids(items.shown) }
}

it('reads a list to its end while it grows, shrinks and fails, and shows every row once', async () => {
  const list = listOf({}, { showsNewest: () => false })
  await list.loadFirst()
  // Only 'none' ends the loop, so the page that fails in turn 1 is asked for again in the next
  // turn.
  for (let turn = 0; list.next.value !== 'none'; turn++) {
    const live = row(101 + turn)
    rows.unshift(live)
    list.prepend(live)
    // The last row shown goes: the next page must still begin in the right place.
    const last = list.current().at(-1)!
    // In the first turn 91 goes from 100 to 91, both here and on the server, so the next page has
    // to bring 90 first.
    rows = rows.filter(({ id }) => id !== last.id)
    list.list.removeItem(({ id }) => id === last.id)
    if (turn === 1)
      request.mockRejectedValueOnce(new Error('offline'))
    await list.loadMore()
  }
  const seen = list.shown()
  // The live rows from 101 on wait unseen because `showsNewest` never holds here.
  expect(seen).toEqual(ids(rows).filter(id => id <= 100))
  expect(new Set(seen).size).toBe(seen.length)
})

it.each([
  { name: 'a row more than asked for tells of more', options: {}, answer: range(11, 1).map(row), asked: 11, shown: 10, more: true },
  { name: 'no row more, no more', options: {}, answer: range(10, 1).map(row), asked: 11, shown: 10, more: false },
  { name: 'all there is', options: { noPaging: true, limit: 9 }, answer: range(12, 1).map(row), asked: 9, shown: 12, more: false },
  { name: 'the server says', options: {}, answer: { notes: range(11, 1).map(row), hasMore: false }, asked: 11, shown: 11, more: false },
  { name: 'the server says nothing', options: {}, answer: { notes: null }, asked: 11, shown: 0, more: false },
])('reads a first page: $name', async ({ options, answer, asked, shown, more }) => {
  request.mockResolvedValue(answer)
  const list = listOf(options)
  await list.loadFirst()
  // A page of 10 is asked for as 11, and the extra row is not shown. Without paging the limit goes
  // out unchanged, and whatever comes is shown.
  expect(request.mock.lastCall![1].limit).toBe(asked)
  expect([list.shown().length, list.next.value]).toEqual([shown, more ? 'there' : 'none'])
})

it('counts positions where a list has no order of ids', async () => {
  const list = listOf({ offsetMode: true })
  await list.loadFirst()
  await list.loadMore()
  await list.loadMore()
  // The first page has 10 rows and further ones 30, so the positions are none, 10 and 10 + 30 =
  // 40.
  expect(request.mock.calls.map(([, { offset }]) => offset)).toEqual([undefined, 10, 40])
  expect(list.shown()).toEqual(range(100, 31))
})

it('shows a reversed list oldest first, with older rows above and live ones below', async () => {
  const list = listOf({ reversed: true })
  await list.loadFirst()
  expect(list.shown()).toEqual(range(100, 91).reverse())
  await list.loadMore()
  expect(request.mock.lastCall![1].untilId).toBe('00091')
  expect(list.pages.backed.value).toBe(false)
  // There are 40 rows by now. With a limit of 30, the 29 newest stay beside the live one, which
  // leaves 101 to 72.
  list.prepend(row(101))
  // At the bottom of the list the oldest make room.
  expect(list.shown()).toEqual(range(101, 72).reverse())
})

it('goes on to newer rows where a reversed list began with `sinceId`', async () => {
  // Of the 11 rows in the first answer, 15 only tells that there are more. The list ends at 14,
  // and the second answer brings 15 again.
  request.mockResolvedValueOnce(range(15, 5).reverse().map(row)).mockResolvedValueOnce(range(20, 15).reverse().map(row))
  const list = listOf({ reversed: true, params: { sinceId: '00004' } })
  await list.loadFirst()
  await list.loadMore()
  expect(request.mock.lastCall![1]).toEqual({ sinceId: '00014', limit: 31 })
  expect(list.shown()).toEqual(range(20, 5))
})

it('holds live rows back while somebody reads further down, and shows them once the top is back', async () => {
  let atTop = false
  const list = listOf({}, { showsNewest: () => atTop })
  await list.loadFirst()
  for (const id of [101, 102, 102, 103])
    list.prepend(row(id))
  // A waiting row can be changed, too. `set` counts what stands above the first shown row, still
  // 3, so the rows go on waiting and no new length is recorded.
  list.list.updateItem('00102', item => ({ ...item, isRead: true }))
  expect(list.shown()).toEqual(range(100, 91))
  atTop = true
  list.scrollToTop()
  // The second 102 is dropped by its key and leaves no trace among the lengths.
  expect(list.queueLengths).toEqual([1, 2, 3, 0])
  expect(list.shown()).toEqual(range(103, 91))
  expect(list.current()[1]!.isRead).toBe(true)
})

it('goes on from what is read to the newest where more came than is held back, even with a page under way', async () => {
  let atTop = false
  const list = listOf({}, { showsNewest: () => atTop })
  await list.loadFirst()
  const loading = list.loadMore()
  // With a limit of 30, 29 rows can wait: 101 to 129. Row 130 opens a gap, which puts those 29
  // into the list, and later ones are not taken in until the gap is closed. The length of 1 below
  // stands for the gap alone.
  for (let id = 101; id <= 140; id++) {
    rows.unshift(row(id))
    list.prepend(row(id))
  }
  atTop = true
  list.scrollToTop()
  await loading
  expect([list.shown(), list.queueLengths.at(-1)]).toEqual([range(129, 61), 1])
  await list.list.catchUp()
  expect([list.shown(), list.queueLengths.at(-1)]).toEqual([range(140, 61), 0])
})

it.each([
  { name: 'a few', missed: 3, atTop: true, shown: range(103, 91) },
  { name: 'a few, further down', missed: 3, atTop: false, shown: range(103, 91) },
  { name: 'very many', missed: 50, atTop: true, shown: range(150, 141) },
  { name: 'very many, further down', missed: 50, atTop: false, shown: range(130, 91) },
])('catches up with what came during an outage: $name', async ({ missed, atTop, shown }) => {
  const list = listOf({}, { showsNewest: () => atTop })
  await list.loadFirst()
  rows.unshift(...range(100 + missed, 101).map(row))
  await list.list.catchUp()
  // Up to here a few missed rows wait unseen. Fifty open a gap instead, and what borders on the
  // list is put in above at once, without waiting for the top.
  if (!atTop && missed < 30)
    expect(list.shown()).toEqual(range(100, 91))
  list.scrollToTop()
  expect(list.shown()).toEqual(shown)
  await list.list.catchUp()
  await list.loadMore()
  // Whatever gap was left is closed by the second call, so the rows must run without a break from
  // the newest to the last shown.
  expect(list.shown()).toEqual(range(100 + missed, list.shown().at(-1)!))
})

it.each([true, false])('puts what was missed below what comes before the answer, read at the top: %s', async (atTop) => {
  const list = listOf({}, { showsNewest: () => atTop })
  await list.loadFirst()
  rows.unshift(...range(102, 101).map(row))
  // Row 103 comes live while the answer is under way and is not on it, so the list has to place
  // 102 and 101 beneath a row that it already has.
  request.mockImplementationOnce(async (_, { limit }) => {
    await nextTick()
    list.prepend(row(103))
    return rows.slice(0, limit)
  })
  await list.list.catchUp()
  list.scrollToTop()
  expect(list.shown()).toEqual(range(103, 91))
})

it.each([true, false])('puts what was missed in two losses in order, whichever answer comes first, read at the top: %s', async (atTop) => {
  const list = listOf({}, { showsNewest: () => atTop })
  await list.loadFirst()
  // The calls overlap on purpose. `ask` keeps what was known at the first loss, 100 to 91, so that
  // all three rows still count as new to the last request.
  const caughtUp = [101, 102, 103].map((id) => {
    rows.unshift(row(id))
    return list.list.catchUp()
  })
  await Promise.all(caughtUp)
  list.scrollToTop()
  expect(list.shown()).toEqual(range(103, 91))
})

it.each([
  { name: 'asks for what was missed until somebody answers', error: new Error('offline'), shown: range(101, 91) },
  { name: 'leaves a server alone that refuses for good to say what was missed', error: gone, shown: range(100, 91) },
])('$name', async ({ error, shown }) => {
  // The pause before a retry passes at once this way. Real timers are back before the comparison,
  // so a failure there doesn't leave later tests with false ones.
  vi.useFakeTimers()
  const list = listOf()
  await list.loadFirst()
  rows.unshift(row(101))
  request.mockRejectedValueOnce(error)
  void list.list.catchUp()
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  expect(list.shown()).toEqual(shown)
})

it('keeps the list until a new one is there, and when none comes', async () => {
  const list = listOf()
  await list.loadFirst()
  request.mockRejectedValueOnce(new Error('offline'))
  // `renew` rejects here instead of turning the status to 'failed', because a list that is ready
  // keeps its rows.
  await expect(list.list.renew()).rejects.toThrow('offline')
  rows.unshift(row(101))
  const renewed = list.list.renew()
  list.prepend(row(102))
  expect([list.status.value, list.shown()]).toEqual(['ready', range(102, 91).filter(id => id !== 101)])
  await renewed
  // Ten rows come from the page, 101 to 92, and 102 from what was heard meanwhile: the server's
  // rows don't contain it.
  expect(list.shown()).toEqual(range(102, 92))
})

it('does not ask without end where the server promises more and has nothing', async () => {
  request.mockResolvedValue({ notes: [row(1)], hasMore: true })
  const list = listOf()
  await list.loadFirst()
  // An empty page doesn't move the end of the list, so asking on from there could bring the same
  // answer again and again.
  request.mockResolvedValue({ notes: [], hasMore: true })
  await list.loadMore()
  expect(list.next.value).toBe('failed')
})

it('keeps 29 rows when a live one comes in on top, and pages on from the last of them', async () => {
  const list = listOf()
  await list.loadFirst()
  await list.loadMore()
  list.prepend(row(101))
  // Of 40 rows, `limit - 2` = 28 stay, 100 to 73, and the live one makes 29. The next page then
  // has to begin at 72, which had been shown before.
  expect(list.shown()).toEqual(range(101, 73))
  await list.loadMore()
  expect(list.shown()).toEqual(range(101, 43))
})

it('loses no live row that comes while the first page is under way, and doubles none', async () => {
  const list = listOf()
  const loading = list.loadFirst()
  // Row 100 is also on the page that is under way, and 101 is not: one must not be doubled, the
  // other not lost.
  list.prepend(row(100))
  list.prepend(row(101))
  await loading
  expect(list.shown()).toEqual(range(101, 91))
})

it('drops answers that belong to an earlier search', async () => {
  const params = shallowRef({ query: 'a' })
  let answerFirst!: (rows: Row[]) => void
  request.mockReturnValueOnce(new Promise(resolve => answerFirst = resolve))
  const list = listOf({ params })
  void list.loadFirst()
  request.mockResolvedValueOnce([row(7)])
  params.value = { query: 'ab' }
  // The watcher on the params runs by the next tick and starts a second first page. Only then is
  // the earlier request answered, so its rows arrive late.
  await nextTick()
  await flushPromises()
  answerFirst([row(1), row(2)])
  await flushPromises()
  expect(list.shown()).toEqual([7])
  expect(request.mock.lastCall![1]).toMatchObject({ query: 'ab' })
})

it.each([{ offsetMode: false }, { offsetMode: true }])('brings what is new to its place, and takes away what has gone: %o', async (options) => {
  rows = range(5, 1).map(row)
  const list = listOf(options)
  await list.loadFirst()
  // Row 6 stands below 5 despite its greater id: the server's order counts. Rows 4 and 2 are gone.
  rows = [row(7), row(5), row(6), { ...row(3), text: 'edited' }, row(1)]
  await list.list.update()
  expect(list.shown()).toEqual([7, 5, 6, 3, 1])
  expect(list.current()[3]).toMatchObject({ text: 'edited' })
})

it('leaves a row as somebody has changed it while the server was asked', async () => {
  const list = listOf()
  await list.loadFirst()
  rows = rows.map(item => ({ ...item, text: 'unread' }))
  // Taken before the mock is replaced; looked up inside the new one, it would call itself.
  const answer = request.getMockImplementation()!
  request.mockImplementation(async (...asked) => {
    // The change happens after the request has gone out and before its answer, which still says
    // 'unread' for this row.
    list.list.updateItem('00100', item => ({ ...item, text: 'read' }) as never)
    return answer(...asked)
  })
  await list.list.update()
  expect(list.current().slice(0, 2)).toEqual([{ id: '00100', text: 'read' }, { id: '00099', text: 'unread' }])
})

it('updates a long list page by page, and leaves it as it is without an answer', async () => {
  const list = listOf()
  await list.loadFirst()
  while (list.shown().length < 70)
    await list.loadMore()
  // One of the 70 rows goes, so 30 has to move up from below to make 70 again.
  rows = rows.filter(({ id }) => id !== row(60).id)
  // Clears the recorded calls but keeps the answers, so that only the requests of the update are
  // measured.
  request.mockClear()
  await list.list.update()
  expect(Math.max(...request.mock.calls.map(([, { limit }]) => limit))).toBeLessThanOrEqual(31)
  expect(list.shown()).toEqual(ids(rows).slice(0, 70))

  request.mockRejectedValueOnce(new Error('offline'))
  void list.list.update()
  // `ask` waits for a frame before it sends anything, so the failure can't have happened earlier.
  await afterNextFrame()
  await flushPromises()
  expect([list.status.value, list.shown().length]).toEqual(['ready', 70])
})

it.each([
  { name: 'everybody else stands first by now', options: { offsetMode: true }, change: () => rows = [...rows.slice(40), ...rows.slice(0, 40)] },
  { name: 'the server has only others', options: { offsetMode: true }, change: () => rows = range(9100, 9001).map(row) },
  { name: 'the server hands out everything, whatever it is asked for', options: {}, change: () => request.mockImplementation(async () => rows) },
])('asks for no more than there were where $name', async ({ options, change }) => {
  const list = listOf(options)
  await list.loadFirst()
  await list.loadMore()
  change()
  request.mockClear()
  await list.list.update()
  // Looking for the known rows until they turn up could go through the server's whole list: in the
  // first case they stand last, in the second nowhere.
  expect(request.mock.calls.length).toBeLessThanOrEqual(2)
  expect(list.shown()).toEqual(ids(rows).slice(0, 40))
  expect(list.next.value).toBe('there')
})

it('brings the further page that somebody has asked for while the list was looked through', async () => {
  const list = listOf()
  await list.loadFirst()
  let answer = (_: unknown) => {}
  request.mockImplementationOnce(() => new Promise(resolve => answer = resolve))
  const page = list.loadMore()
  await list.list.update()
  // The answer is 90 to 60, 31 rows, of which the last only tells of more. `take` doesn't begin
  // the pages anew while one is loading, so this one still counts.
  answer(rows.slice(10, 41))
  await page
  await flushPromises()
  expect(list.shown()).toEqual(range(100, 61))
})

it('lets a promoted note stand beside its ordinary self, outside the order of time', async () => {
  request.mockResolvedValueOnce([row(9), row(8), { ...row(2), _prId_: 'x' }, row(7)])
  const list = listOf({ limit: 3 })
  await list.loadFirst()
  request.mockResolvedValueOnce([row(7), row(2)])
  await list.loadMore()
  // The promoted row 2 stands last, but going on from its id would skip 7. The border is therefore
  // the last ordinary row, 8.
  expect(request.mock.lastCall![1].untilId).toBe('00008')
  expect(list.shown()).toEqual([9, 8, 2, 7, 2])
})

it('asks again when everything shown was taken away but the server has more', async () => {
  const list = listOf({ limit: 1 })
  await list.loadFirst()
  // Gone from the server as well, or the new first page would bring 100 back.
  rows.shift()
  list.list.removeItem(() => true)
  await flushPromises()
  expect(list.shown()).toEqual([99])
})
