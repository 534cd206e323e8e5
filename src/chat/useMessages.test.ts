/*
 * Runs `useMessages` against a small server in memory whose answers can be slow or lost and whose
 * news reach the list only while connected. `conversation` ties together the server, a reader who
 * may look away, and the list under test; its actions change what the server holds first and tell
 * the list afterwards. Three tests fix single behaviours, and a seeded random one compares the
 * list with the server after many mixed steps. Time is faked, so answers and pauses pass only when
 * a test advances the clock.
 */
import type { MessageNews } from './messageList'
import type { MessagingMessage } from '@/core/api/records/messaging'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useMessages } from './useMessages'

// The warnings are silenced because lost answers are part of these tests.
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => vi.useRealTimers())

/**
 * Ids are compared as strings, so the padding is needed: "m00009" comes before "m00010", while
 * "m9" would come after "m10".
 */
const message = (number: number) => ({ id: `m${String(number).padStart(5, '0')}`, isRead: false, reactionCounts: {} }) as MessagingMessage

/** A server with a conversation, whose answers and news take their time, and get lost. */
function conversation(count: number) {
  const held = Array.from({ length: count }, (_, index) => message(index))
  let next = count
  const server = {
    held,
    isConnected: false,
    /** how long an answer takes, once it's written */
    delay: () => 0,
    fails: () => false,
    asked: [] as { untilId?: string }[],
  }
  const reader = {
    isThere: true,
    /** whenever messages were asked for */
    wasThere: true,
    waiting: [] as (() => void)[],
    // Coming back lets go of everybody who waited; `splice(0)` empties the queue, so none is
    // called twice.
    turn() {
      reader.isThere = !reader.isThere
      if (reader.isThere)
        reader.waiting.splice(0).forEach(goOn => goOn())
    },
  }
  const list = effectScope().run(() => useMessages(async ({ limit, untilId }) => {
    server.asked.push({ untilId })
    // Once false it stays false: a single request while the reader was away is remembered to the
    // end.
    reader.wasThere &&= reader.isThere
    const isLost = server.fails()
    // Taken before the delay, so news that come during it are newer than the answer. Of 60
    // messages the first page of 50 is m00059 down to m00010, and `untilId` itself is left out of
    // the next.
    const answer = server.held.filter(({ id }) => !untilId || id < untilId).slice(-limit).reverse()
    await new Promise(resolve => setTimeout(resolve, server.delay()))
    if (isLost)
      throw new TypeError('Failed to fetch')
    return answer
  }, async () => reader.isThere ? undefined : new Promise(resolve => reader.waiting.push(resolve))))!

  // While disconnected the news are lost, though the server's messages have changed already.
  const tell = (news: MessageNews) => server.isConnected && list.hear(news)
  const given = new Map<string, Set<string>>()
  const change = (id: string, changes: Partial<MessagingMessage>) =>
    server.held = server.held.map(message => message.id === id ? { ...message, ...changes } : message)
  return {
    server,
    list,
    reader,
    ids: () => list.messages.value.map(({ id }) => id),
    write() {
      const body = message(next++)
      server.held = [...server.held, body]
      tell({ type: 'message', body })
    },
    remove(id: string) {
      server.held = server.held.filter(message => message.id !== id)
      tell({ type: 'deleted', body: id })
    },
    read(id: string) {
      change(id, { isRead: true })
      tell({ type: 'read', body: id })
    },
    /** Somebody gives a reaction, such as "me 🎉", or takes it back. The server tells of no reaction that nobody gives any more. */
    react(id: string, one: string) {
      // `delete` tells whether the reaction was there: the first "me 🎉" adds it, the second takes
      // it back.
      const all = given.get(id) ?? new Set()
      const isNew = !all.delete(one)
      given.set(id, isNew ? all.add(one) : all)
      const [userId, reaction] = one.split(' ') as [string, string]
      // Counted anew from those who still react, so an emoji that nobody gives any more has no
      // entry rather than a zero.
      const reactionCounts: Record<string, number> = {}
      for (const emoji of [...all].map(other => other.split(' ')[1]!))
        reactionCounts[emoji] = (reactionCounts[emoji] ?? 0) + 1
      change(id, { reactionCounts })
      tell({ type: isNew ? 'reaction' : 'reactionRemoved', body: { messageId: id, userId, reaction, reactionCounts, isMine: userId === 'me' } })
    },
    connect() {
      server.isConnected = true
      list.connected()
      return list.catchUp()
    },
    disconnect() {
      server.isConnected = false
      list.disconnected()
    },
  }
}

/**
 * Ten minutes of faked time, far more than the longest pause of 30 seconds between two tries.
 */
const settle = () => vi.advanceTimersByTimeAsync(600_000)

it('fills a gap of several pages after a lost connection, and drops what was deleted meanwhile', async () => {
  const { list, server, ids, write, remove, connect, disconnect } = conversation(60)
  list.loadFirst()
  await settle()
  expect(ids()).toHaveLength(50)
  connect()
  await settle()

  disconnect()
  // This is the newest message held, so the gap begins behind an id that the server no longer has.
  remove(message(59).id)
  remove(message(30).id)
  for (let count = 0; count < 120; count++)
    write()
  // Two requests have been made so far, so the third gets through, the fourth is lost, and so on
  // in turn.
  server.fails = () => server.asked.length % 2 === 0
  connect()
  // Written while catching up has just begun, so it can come both as news and in the answer. It
  // must stand there once.
  write()
  await settle()
  expect(ids()).toEqual(server.held.slice(-ids().length).map(({ id }) => id))
  expect(ids()).toContain(message(40).id)
  // The 120 messages of the gap are 60 to 179; 180 is the one written after connecting.
  expect(ids()).toContain(message(180).id)
})

it('offers older messages exactly as long as a page is full', async () => {
  const { list, ids } = conversation(80)
  list.loadFirst()
  await settle()
  expect([ids().length, list.canLoadMore.value]).toEqual([50, true])
  list.loadMore()
  // The first call has already set `loadingMore`, so this one asks for nothing.
  list.loadMore()
  await settle()
  // The 30 older messages fill a page exactly. That none are left shows only when the next page
  // comes back empty.
  expect([ids().length, list.canLoadMore.value]).toEqual([80, true])
  list.loadMore()
  await settle()
  expect([ids().length, list.canLoadMore.value, list.loadingMore.value]).toEqual([80, false, false])
})

it('asks for nothing while nobody looks', async () => {
  const { list, server, connect } = conversation(3)
  server.fails = () => true
  connect()
  // Time for the tries at about 0 and 1000 ms. The next would come after a pause of 2000 ms, which
  // `rest` must prevent.
  await vi.advanceTimersByTimeAsync(1500)
  const { length } = server.asked
  list.rest()
  await settle()
  expect(server.asked).toHaveLength(length)
})

// Whatever happens in whatever order, in the end everything stands there once, in order and as the server has it.
it.each(Array.from({ length: 60 }, (_, index) => [index + 1]))('agrees with the server after a troubled hour (%i)', async (seed) => {
  // The same seed gives the same hour again, so a failure can be repeated. Seed 1 becomes 48271,
  // and the conversation starts with 48271 % 150 = 121 messages.
  const random = (below: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % below
  }
  const { list, server, reader, ids, write, remove, read, react, connect, disconnect } = conversation(random(150))
  server.delay = () => random(3000)
  server.fails = () => random(4) === 0
  // Picks among the newest 70. With no messages `random(0)` is `NaN`, which finds nothing and
  // gives an empty id.
  const anyId = () => server.held[server.held.length - 1 - random(Math.min(server.held.length, 70))]?.id ?? ''
  list.loadFirst()
  await vi.advanceTimersByTimeAsync(random(5000))
  connect()
  await vi.advanceTimersByTimeAsync(0)
  for (let step = 0; step < 150; step++) {
    // The order matters: the first eight actions run whenever they're drawn, the last two, a
    // change of connection and a burst of messages, only one time in three.
    const actions = [write, write, write, () => server.isConnected && remove(anyId()), () => server.isConnected && read(anyId()), () => server.isConnected && react(anyId(), ['me 🎉', 'ben 🎉', 'ben 👍'][random(3)]!), () => reader.isThere && list.loadMore(), reader.turn, server.isConnected ? disconnect : connect, () => {
      for (let count = random(90); count > 0; count--)
        write()
    }]
    // Connections break less often than people write.
    const action = random(actions.length)
    if (action < 8 || random(3) === 0)
      actions[action]!()
    await vi.advanceTimersByTimeAsync(random(1500))
  }
  // Catching up needs both a connection and a reader; without them the list could rightly differ
  // from the server.
  if (!server.isConnected)
    connect()
  if (!reader.isThere)
    reader.turn()
  await settle()
  expect(reader.wasThere).toBe(true)
  // Zeros are dropped and the rest is sorted, so neither leftover entries nor their order make a
  // difference.
  const counts = ({ reactionCounts }: MessagingMessage) => Object.entries(reactionCounts!).filter(([, count]) => count).sort().join(' ')
  const shape = (messages: readonly MessagingMessage[]) => messages.map(message => `${Number(message.id.slice(1))}${message.isRead ? ' read' : ''} ${counts(message)}`).join()
  // `slice(-0)` would give all messages; counting from the length gives none when none are loaded.
  expect(shape(list.messages.value)).toBe(shape(server.held.slice(server.held.length - ids().length)))
  // An empty list would pass the comparison above, so at least one message has to be there if the
  // server has any.
  expect(ids().length).toBeGreaterThanOrEqual(Math.min(server.held.length, 1))
  // What isn't loaded can be.
  expect(ids().length === server.held.length || list.canLoadMore.value).toBe(true)
})
