/*
 * Runs the deck's profile module against a registry that lives in `profiles` and a device whose
 * memory is localStorage. A test sets up both, then calls `start`, which imports the module anew
 * and lets its first request settle. After that, changes go in through `add` or `changeDeck`, and
 * what others do comes in through the two emitters. Time is faked, so a throttled save goes out
 * only when `settle` moves the clock on. Decks are compared as strings of column ids.
 */
import type { Deck, DeckCopy } from '@/settings/deckStore'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { addDeckColumn, removeDeckColumn } from './deck'

/**
 * Vitest moves the `vi.mock` calls above the imports, so what their factories use has to be
 * hoisted as well.
 */
const mocks = await vi.hoisted(async () => {
  const { EventEmitter } = await import('eventemitter3')
  return { apiRequest: vi.fn(), reload: vi.fn(), showError: vi.fn(), stream: new EventEmitter(), main: new EventEmitter() }
})
vi.mock('@/core/account/account', () => ({ $i: { id: 'amy' } }))
// Whatever carries a `code` counts as the server's own answer; an error without one, as from
// `offline`, means that none came.
vi.mock('@/core/api/request', () => ({ apiRequest: mocks.apiRequest, isAPIError: (error: object) => 'code' in error }))
vi.mock('@/core/popups/dialogs', () => ({ showError: mocks.showError }))
vi.mock('@/core/stream/appStream', () => ({ appStream: mocks.stream, mainChannelConnection: mocks.main }))
vi.mock('@/core/client', () => ({ finishBeforeReload: () => {}, sendBeforeLeaving: () => {}, reloadApp: mocks.reload }))

type Answer = (value?: unknown) => unknown

/** The account's registry, which answers as the test wants. */
let profiles: Record<string, Deck>
/**
 * Each is awaited before the registry is touched, so one that rejects leaves `profiles` as it was.
 */
let answers: { get: Answer, set: Answer, remove: Answer }

const column = (id: string) => ({ id, type: 'direct' as const, name: null, width: 330 })
const deckOf = (...ids: string[]): Deck => ({ columns: ids.map(column), layout: ids.map(id => [id]) })
/**
 * Tells the order of the columns, but not which of them share a stack.
 */
const idsOf = (deck?: Deck) => deck?.layout.flat().join('')
const offline = () => Promise.reject(new Error('no answer'))
const refused = () => Promise.reject(Object.assign(new Error('no'), { code: 'NO' }))
const settle = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

/** What the last start has left on the device. */
function leave(profile: string, deck: Deck, copy: DeckCopy) {
  // Has to be there before `start`, since the module reads its stored state while it's imported.
  localStorage.setItem('panvex::deck::amy', JSON.stringify({ profile, ...deck, copy }))
}

/** As a reload does it: everything begins anew but what the device has stored. */
async function start() {
  vi.resetModules()
  // The emitters outlive the module. Without this the instance from before the reload would go on
  // answering events.
  mocks.stream.removeAllListeners()
  mocks.main.removeAllListeners()
  const client = await import('./profile')
  // Not awaited, as a test may hold the answer back and still wants to act meanwhile.
  const loaded = client.loadDeckProfile()
  await settle()
  return {
    ...client,
    loaded,
    add: (id: string) => client.changeDeck(deck => addDeckColumn(deck, column(id))),
    shown: () => idsOf(client.deck.value),
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  vi.spyOn(console, 'warn').mockReturnValue()
  profiles = {}
  const yes = () => Promise.resolve()
  answers = { get: yes, set: yes, remove: yes }
  mocks.apiRequest.mockReset().mockImplementation(async (endpoint: string, { key, value }: { key: string, value: Deck }) => {
    // Its third part is `get-all`, for which `answers` has no entry.
    if (endpoint === 'i/registry/get-all')
      return {}
    const action = endpoint.split('/')[2] as keyof typeof answers
    await answers[action](value)
    if (action === 'set')
      profiles[key] = JSON.parse(JSON.stringify(value))
    else if (!Object.hasOwn(profiles, key))
      throw Object.assign(new Error('none'), { code: 'NO_SUCH_KEY' })
    else if (action === 'remove')
      delete profiles[key]
    return profiles[key]
  })
})
afterEach(() => vi.useRealTimers())

/**
 * Counts attempts, also those that were refused or got no answer.
 */
const writes = () => mocks.apiRequest.mock.calls.filter(([endpoint]) => endpoint === 'i/registry/set').length

it('saves a first deck as the default profile, and any other one with its first change', async () => {
  await start()
  expect(Object.keys(profiles)).toEqual(['default'])
  leave('work', deckOf('a'), { profile: 'default' })
  const { shown, add } = await start()
  expect([shown(), Object.keys(profiles)]).toEqual(['', ['default']])
  add('b')
  await settle(1000)
  expect([idsOf(profiles.default), idsOf(profiles.work)]).toEqual(['', 'b'])
})

it('sends many changes as two', async () => {
  // With no profile there, the start itself would send one and be counted.
  profiles.default = deckOf()
  const { add } = await start()
  ;[...'abcdefghij'].forEach(add)
  await settle(1000)
  expect([writes(), idsOf(profiles.default)]).toEqual([2, 'abcdefghij'])
})

it('takes back what was sent, also without a stream that tells of it', async () => {
  profiles.default = deckOf('a')
  const { add, changeDeck } = await start()
  add('b')
  // The deck is again what the server had at first, but not what was sent last, 'ab'. The
  // comparison with the latter brings about the second write.
  changeDeck(deck => removeDeckColumn(deck, 'b'))
  await settle(1000)
  expect([writes(), idsOf(profiles.default)]).toEqual([2, 'a'])
})

it('does on the answer what people did before it came', async () => {
  profiles.default = deckOf('a', 'b')
  let answer = () => {}
  answers.get = () => new Promise<void>(resolve => answer = resolve)
  leave('default', deckOf('a'), { profile: 'default' })
  const { add, shown } = await start()
  add('c')
  // Until the server has answered, changes are shown but not sent. Then common 'a', shown 'ac' and
  // the server's 'ab' are joined to 'abc'.
  expect([shown(), writes()]).toEqual(['ac', 0])
  answer()
  await settle(1000)
  expect([shown(), idsOf(profiles.default)]).toEqual(['abc', 'abc'])
})

it('leaves a profile alone that could not be loaded, and tries again with the next connection', async () => {
  profiles.work = deckOf('a')
  answers.get = offline
  // The copy belongs to `default`, so 'x' isn't taken for the deck of `work`, which begins empty
  // here.
  leave('work', deckOf('x'), { profile: 'default' })
  const first = await start()
  first.add('b')
  await settle(2000)
  expect([first.deckStatus.value, first.shown(), idsOf(profiles.work)]).toEqual(['failed', 'b', 'a'])

  // What was begun outlives a reload, too.
  const second = await start()
  // The request fails again at this start, so 'b' can come only from the device. It was stored
  // with an empty common deck, which is why the server's 'a' later counts as an addition and not
  // as something removed here.
  expect(second.shown()).toBe('b')
  answers.get = () => Promise.resolve()
  mocks.stream.emit('_connected_')
  await settle(1000)
  expect([second.deckStatus.value, second.shown(), idsOf(profiles.work)]).toEqual(['ready', 'ab', 'ab'])
})

it.each([['refused', refused], ['left unanswered', offline]])('keeps a change that was %s, and sends it at the next start', async (_, failure) => {
  profiles.default = deckOf('a')
  const first = await start()
  answers.set = failure
  first.add('b')
  await settle(2000)
  answers.set = () => Promise.resolve()
  const second = await start()
  await settle(1000)
  expect([second.shown(), idsOf(profiles.default)]).toEqual(['ab', 'ab'])
  // From then on the server knows best again.
  profiles.default = deckOf('c')
  // The write that succeeded has dropped the common deck from the stored copy. So 'ab' counts as
  // known to both sides, and 'c' replaces it without a join.
  expect((await start()).shown()).toBe('c')
})

it('shows what another device does, and joins it with what is on its way from here', async () => {
  profiles.default = deckOf('a', 'b')
  const { add, shown } = await start()
  const tell = (deck: Deck) => mocks.main.emit('registryUpdated', { scope: ['client', 'deck', 'profiles'], key: 'default', value: deck })
  tell(deckOf('b', 'c'))
  expect([shown(), writes()]).toEqual(['bc', 0])

  add('d')
  // Comes while 'bcd' is on its way: common 'bc', shown 'bcd' and this one give 'bced'.
  tell(deckOf('b', 'c', 'e'))
  await settle()
  // The echo of the own write, still without 'e'. It mustn't take 'e' away again, and as the
  // server lacks it, another write follows.
  tell(profiles.default)
  await settle(1000)
  expect([shown(), idsOf(profiles.default)]).toEqual(['bced', 'bced'])
  tell(profiles.default)
  // That was the last word from here: what goes elsewhere doesn't come back.
  tell(deckOf('c', 'd'))
  await settle(1000)
  // `tell` doesn't touch the registry, so 'bced' there shows that nothing was sent in return.
  expect([shown(), idsOf(profiles.default)]).toEqual(['cd', 'bced'])
})

it('undoes nothing that others did while the connection was lost', async () => {
  profiles.default = deckOf('a')
  const { add, shown } = await start()
  mocks.stream.emit('_disconnected_')
  profiles.default = deckOf('a', 'b')
  // Sending 'ac' now would wipe out the 'b' that this device hasn't heard of.
  add('c')
  await settle(1000)
  expect(idsOf(profiles.default)).toBe('ab')
  mocks.stream.emit('_connected_')
  await settle(1000)
  expect([shown(), idsOf(profiles.default)]).toEqual(['abc', 'abc'])
})

it('saves under the name of its own profile when people go on to another', async () => {
  profiles = { default: deckOf('a'), work: deckOf('w') }
  const { add, openDeckProfile } = await start()
  add('b')
  // The first change goes out at once, while this one waits in the throttle and has to be flushed
  // before the profile's name changes.
  add('c')
  await openDeckProfile('work')
  await settle()
  expect([mocks.reload.mock.calls.length, idsOf(profiles.default), idsOf(profiles.work)]).toEqual([1, 'abc', 'w'])
  expect((await start()).shown()).toBe('w')
})

it('takes what one profile could not save to the server while another is shown', async () => {
  profiles = { default: deckOf('a'), work: deckOf('w') }
  // A common deck in the copy marks unsaved work: 'ab' belongs to `default`, whose server had 'a'.
  // It's sent while the module loads.
  leave('work', deckOf('a', 'b'), { profile: 'default', common: deckOf('a') })
  const { shown } = await start()
  expect([shown(), idsOf(profiles.default), idsOf(profiles.work)]).toEqual(['w', 'ab', 'w'])
})

it('deletes a profile for good, and stays when the server refuses', async () => {
  profiles = { default: deckOf('a'), work: deckOf('w') }
  leave('work', deckOf('w'), { profile: 'work' })
  const { add, deleteDeckProfile } = await start()
  // `beforeEach` doesn't reset this count, so reloads from earlier tests would show up in it.
  mocks.reload.mockClear()
  add('b')
  add('c')
  answers.remove = refused
  await expect(deleteDeckProfile()).rejects.toMatchObject({ code: 'NO' })
  await settle(1000)
  // The refusal has to let saving go on, or 'c', which was still waiting, would be lost.
  expect([mocks.reload.mock.calls.length, idsOf(profiles.work)]).toEqual([0, 'wbc'])

  answers.remove = () => Promise.resolve()
  add('d')
  add('e')
  await deleteDeckProfile()
  // Long enough for a late write, which would create `work` again.
  await settle(2000)
  expect([mocks.reload.mock.calls.length, Object.keys(profiles)]).toEqual([1, ['default']])
  expect((await start()).shown()).toBe('a')
})
