/*
 * Plays two devices that show the same profile through one server with slow answers, and checks
 * that all three end up with the same deck. Each device is its own instance of the profile module
 * with its own connection. Random changes are made on one of them and, in parallel, on a plain
 * `expected` deck without any network. After each turn the server and both devices must match it.
 */
import type { Deck } from '@/settings/deckStore'
import { EventEmitter } from 'eventemitter3'
import seedrandom from 'seedrandom'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import * as operations from './deck'
import { isSame } from './joinDecks'
import { mendDeck } from './mendDeck'

type Operation = (deck: Deck, id: string, other: string, fresh: string) => Deck

const changes: Operation[] = [
  (deck, _id, _other, fresh) => operations.addDeckColumn(deck, { id: fresh, type: 'widgets', name: fresh, width: 330 }),
  (deck, id, _other, fresh) => operations.addColumnWidget(deck, id, { id: fresh, name: 'memo', data: {} }),
  (deck, id) => operations.setColumnWidgets(deck, id, deck.columns.find(column => column.id === id)?.widgets?.slice(1) ?? []),
  (deck, id, _other, fresh) => operations.updateDeckColumn(deck, id, { name: fresh, includingTypes: ['reply', 'follow'] }),
  operations.removeDeckColumn,
  operations.swapDeckColumns,
  operations.moveStackLeft,
  operations.moveStackRight,
  operations.moveColumnUp,
  operations.moveColumnDown,
  operations.stackColumnLeft,
  operations.unstackColumnRight,
]

const settle = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const delay = () => new Promise(resolve => setTimeout(resolve, 250))
const copyOf = <T>(value: T): T => JSON.parse(JSON.stringify(value))

/** The account's profile on the server, which tells all devices of each change. */
let profile: Deck
let devices: Awaited<ReturnType<typeof start>>[]

async function start(name: string) {
  const stream = new EventEmitter()
  const main = new EventEmitter()
  let isOnline = true
  async function apiRequest(endpoint: string, { value }: { value: Deck }) {
    // Copied before the delay, so the server gets the deck as it was when it was sent.
    const sent = value && copyOf(value)
    await delay()
    // Looked up after the delay: a connection that breaks within these 250 ms loses the request as
    // well.
    if (!isOnline)
      throw new Error('no answer')
    if (endpoint === 'i/registry/set') {
      profile = sent
      // The sender is told too, and has to recognise its own echo.
      devices.forEach(({ hear }) => hear(sent))
    }
    await delay()
    return endpoint === 'i/registry/get' ? copyOf(profile) : {}
  }
  vi.resetModules()
  // Both share one localStorage, so different ids keep what they store apart. Unlike `vi.mock`,
  // `doMock` isn't hoisted and can use this device's own variables.
  vi.doMock('@/core/account/account', () => ({ $i: { id: name } }))
  vi.doMock('@/core/api/request', () => ({ apiRequest, isAPIError: () => false }))
  vi.doMock('@/core/stream/appStream', () => ({ appStream: stream, mainChannelConnection: main }))
  const { changeDeck, deck, loadDeckProfile } = await import('./profile')
  // Takes 500 ms of faked time, so awaiting it here would never end.
  void loadDeckProfile()
  return {
    changeDeck,
    deck,
    async hear(value: Deck) {
      await delay()
      if (isOnline)
        main.emit('registryUpdated', { scope: ['client', 'deck', 'profiles'], key: 'default', value: copyOf(value) })
    },
    connect(isThere: boolean) {
      isOnline = isThere
      for (const event of isThere ? ['_connected_', '_reconnected_'] : ['_disconnected_'])
        stream.emit(event)
    },
  }
}

beforeEach(async () => {
  vi.useFakeTimers()
  localStorage.clear()
  profile = { columns: [], layout: [] }
  // One after the other, as the second call replaces the mocks that the first import needs.
  devices = [await start('phone'), await start('desktop')]
  await settle(1000)
})
afterEach(() => vi.useRealTimers())

it.each(Array.from({ length: 20 }, (_, seed) => seed))('people change their deck on one device, then on the other: series %i', async (seed) => {
  const random = seedrandom(`${seed}`)
  const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]!
  let expected = profile
  const decks = () => [profile, ...devices.map(({ deck }) => deck.value)]

  for (let turn = 0; turn < 30; turn++) {
    const away = random() < 0.2 ? pick(devices) : undefined
    const count = random() < 0.2 ? 3 : 1
    away?.connect(false)
    // Picked apart from `away`, so the change may happen on the device that is cut off or on the
    // other one.
    const { changeDeck } = pick(devices)
    for (let done = 0; done < count; done++) {
      const ids = expected.columns.map(({ id }) => id)
      const change = pick(changes)
      // In an empty deck both are undefined and match no column; they may also be the same one.
      const [id, other] = [pick(ids), pick(ids)]
      // The arguments are fixed beforehand, so the device and `expected` get exactly the same
      // change.
      const once = (deck: Deck) => change(deck, id, other, `${turn}/${done}`)
      changeDeck(once)
      expected = once(expected)
    }
    if (away || count > 1) {
      await settle(2000)
      away?.connect(true)
      await settle(5000)
    }
    // Otherwise they go on as soon as they see it.
    const wanted = mendDeck(expected)
    // Stops at the first match, so the next turn may begin while echoes are still under way.
    for (let ms = 0; ms < 5000 && !decks().every(deck => isSame(deck, wanted)); ms += 20)
      await settle(20)
    expect(decks()).toEqual([wanted, wanted, wanted])
  }
})
