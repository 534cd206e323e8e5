import type { EffectScope } from 'vue'
import seedrandom from 'seedrandom'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { apiRequest } from '@/core/api/request'
import { usePagedList } from './usePagedList'

vi.mock('@/core/api/request', () => ({ apiRequest: vi.fn(), isRefusedForGood: () => false }))

interface Fields { limit: number, untilId?: string, sinceId?: string, offset?: number }
interface Row { id: string }

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => vi.useRealTimers())

const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
const ids = (rows: readonly Row[]) => rows.map(({ id }) => Number(id))

/**
 * Somebody reads a list for a troubled hour: it gains and loses rows, answers are late or lost, the connection breaks, and
 * the page is left and loaded anew. What they read stays, and in the end they find all that the server has.
 */
it.each(Array.from({ length: Number(process.env.SERIES ?? 300) }, (_, index) => index))('leaves its reader alone, and agrees with the server (%i)', async (seed) => {
  const random = seedrandom(`list ${seed}`)
  const below = (count: number) => Math.floor(random() * count)
  const oneOf = <T>(values: readonly T[]) => values[below(values.length)]!
  const isLive = random() < 0.5
  /** Such a list has an order of its own, and is asked for by position. */
  const isRanked = !isLive && random() < 0.4
  const isBusy = random() < 0.5
  /** Some servers hand out everything, whatever they are asked for. */
  const ignoresPages = !isLive && !isBusy && random() < 0.2

  let lastId = 0
  const newRow = (): Row => ({ id: String(++lastId).padStart(5, '0') })
  let rows = Array.from({ length: below(150) }, newRow).reverse()
  const has = (id: string) => rows.some(row => row.id === id)

  let troubles = 0.2
  const answer = async (_: string, { limit, untilId, sinceId, offset = 0 }: Fields) => {
    await wait(below(400))
    if (random() < troubles)
      throw new Error('lost')
    const answer = ignoresPages
      ? rows
      : sinceId
        ? rows.filter(({ id }) => id > sinceId).slice(-limit).reverse()
        : rows.filter(({ id }) => !untilId || id < untilId).slice(offset, offset + limit)
    await wait(below(400))
    return answer
  }
  vi.mocked(apiRequest as unknown as typeof answer).mockReset().mockImplementation(answer)

  let atTop = true
  /** beside the top of the list nothing of it is in sight, as where a person's page begins */
  let isAbove = false
  /** Whoever was led to the top ends there. */
  let isLed = false
  /** the row that is read further down */
  let read: string | undefined
  let toTop: (() => void) | undefined
  let scope: EffectScope | undefined
  let list!: ReturnType<typeof usePagedList<'i/notifications'>>

  // Notes hear themselves what becomes of them.
  const look = () => void (isLive ? list.list.catchUp() : list.list.update())

  function open(kept?: readonly Row[]) {
    scope?.stop()
    toTop = undefined
    scope = effectScope()
    scope.run(() => list = usePagedList({ endpoint: 'i/notifications', offsetMode: isRanked, limit: isBusy ? 25 : 10 }, {
      showsNewest: () => atTop,
      whenNewestShows(callback) {
        toTop = callback
        return () => toTop = undefined
      },
      displayLimit: () => 30,
      isRead: () => !isAbove,
      addAbove(add) {
        const first = list.items.shown[0]?.id
        add()
        if (!atTop || isAbove || list.items.shown[0]?.id === first)
          return
        atTop = false
        read = first
      },
    }))
    if (kept) {
      list.startWith(kept as never, true)
      look()
    }
    else {
      void list.loadFirst()
    }
  }

  let isConnected = true
  /** Live rows come in whatever else has failed. */
  function hear(row: Row) {
    list.list.prepend(row as never)
    if (list.status.value === 'ready' && !list.items.hasGap.value)
      expect(atTop ? list.items.shown : list.items.queue).toContain(row)
  }
  /** Whoever has a connection misses nothing, once the server has answered. */
  function expectAll() {
    if (!isLive || !isConnected || list.status.value !== 'ready' || list.asked.value)
      return
    const [there, all] = [ids(list.items.all.filter(({ id }) => has(id))), ids(rows)]
    const start = list.items.hasGap.value ? all.indexOf(there[0]!) : 0
    expect(there).toEqual(all.slice(start, start + there.length))
  }
  const steps = {
    add() {
      const added = Array.from({ length: isBusy ? below(60) : 1 }, newRow)
      for (const row of added)
        rows = rows.toSpliced(isRanked ? below(rows.length + 1) : 0, 0, row)
      if (isLive && isConnected)
        setTimeout(() => added.filter(({ id }) => has(id)).forEach(hear), 50)
    },
    /** as where those stand first who were there last */
    changeOrder() {
      if (isRanked)
        rows = [...rows.splice(below(rows.length), 40), ...rows]
    },
    remove: () => void (rows = rows.filter(() => random() > 0.05)),
    takeAway() {
      const id = oneOf(list.items.shown)?.id
      if (id === read)
        return
      rows = rows.filter(row => row.id !== id)
      list.list.removeItem(row => row.id === id)
    },
    scrollDown() {
      if (list.status.value !== 'ready' || list.items.shown.length < 2)
        return
      atTop = isAbove = isLed = false
      read = oneOf(list.items.shown).id
    },
    scrollUp() {
      const first = list.items.shown[0]
      atTop = true
      isLed = false
      isAbove = random() < 0.3
      toTop?.()
      if (first && !isAbove)
        expect(list.items.shown).toContain(first)
      if (list.items.hasGap.value)
        void list.list.catchUp()
    },
    beLedToTop() {
      atTop = isLed = true
      isAbove = false
      void list.list.showNewest()
      toTop?.()
    },
    loadMore: () => void list.pages.loadMore(),
    begin: () => random() < 0.3 && void list.list.renew().then(() => atTop = true, () => {}),
    comeBack: look,
    loseOrReconnect() {
      if (isLive && !isConnected)
        void list.list.catchUp()
      isConnected = !isConnected
    },
    reload() {
      if (random() < 0.7)
        return
      const shown = list.unbroken()
      const index = atTop || isRanked || ignoresPages ? -1 : shown.findIndex(({ id }) => id === read)
      atTop = index < 0
      open(atTop ? undefined : shown.slice(Math.max(0, index - 40), index + 20))
      isConnected = true
    },
  }

  open()
  for (let step = 0; step < 60; step++) {
    oneOf(Object.values(steps))()
    const pause = oneOf([0, 100, 500, 3000])
    await vi.advanceTimersByTimeAsync(pause)
    if (pause >= 100)
      expectAll()
    if (isLed)
      expect(atTop).toBe(true)
    if (list.status.value === 'failed')
      void list.loadFirst()
    // By position, a row can be passed over while others before it go.
    if (list.status.value !== 'ready' || isRanked || ignoresPages)
      continue
    if (list.items.shown.length < 2)
      atTop = true
    if (!atTop && has(read!))
      expect(ids(list.items.shown)).toContain(Number(read))
    else if (!atTop)
      read = oneOf(list.items.shown).id
  }

  troubles = 0
  await vi.advanceTimersByTimeAsync(1000)
  look()
  await vi.advanceTimersByTimeAsync(3_000_000)
  for (let turn = 0; turn < 30; turn++) {
    steps.scrollUp()
    steps.loadMore()
    await vi.advanceTimersByTimeAsync(3000)
  }
  const inOrder = (list: number[]) => isRanked || ignoresPages ? list.toSorted((a, b) => a - b) : list
  expect(inOrder(ids(list.items.shown.filter(({ id }) => !isLive || has(id))))).toEqual(inOrder(ids(rows)))
  scope!.stop()
})
