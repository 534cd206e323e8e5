/*
 * Runs PreferenceStore and the real RegistryWrites behind it against a faked account, server and
 * event stream. Requests don't resolve by themselves: they queue in `requests`, and a test answers
 * or fails them in the order it wants, while `tellAll` plays the server's news. Time is fake too,
 * so the fetch a store schedules 1 ms after its creation runs only when a test advances the clock.
 * The storage is the environment's own, and building a second store over it stands for a reload or
 * another window.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { PreferenceStore } from './PreferenceStore'

/**
 * Mock factories run before the imports of this module are evaluated, so what they share has to be
 * hoisted with them, and the emitter class has to be imported dynamically.
 */
const mocks = await vi.hoisted(async () => {
  const { EventEmitter } = await import('eventemitter3')
  return {
    account: null as { id: string } | null,
    apiRequest: vi.fn(),
    showError: vi.fn(),
    stream: new EventEmitter(),
    channel: new EventEmitter(),
  }
})
const { stream, channel } = mocks
vi.mock('../account/account', () => ({
  // A getter, because the store looks at `$i` anew in its constructor and for each storage key: a
  // test can become a visitor after the module has been mocked.
  get $i() {
    return mocks.account
  },
}))
// Only an error with a `code` counts as the server's refusal. Any other one means that nobody
// knows whether the write got there.
vi.mock('../api/request', () => ({ apiRequest: mocks.apiRequest, isAPIError: (error: object) => 'code' in error }))
vi.mock('../popups/dialogs', () => ({ showError: mocks.showError }))
vi.mock('../stream/appStream', () => ({ appStream: mocks.stream, mainChannelConnection: mocks.channel }))

/**
 * The defaults also decide which types are accepted: null admits a text or a record, an empty list
 * on the device admits records as items, and a list of texts admits only texts.
 */
const definitions = {
  colour: { where: 'device' as const, default: null as string | null },
  choice: { where: 'device' as const, default: { src: 'home' } },
  places: { where: 'device' as const, default: [] as object[] },
  tool: { where: 'deviceAccount' as const, default: 'pen' },
  memo: { where: 'account' as const, default: '' },
  tags: { where: 'account' as const, default: ['a'] },
}

const kept = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null')
const tellAll = (key: string, value: unknown, scope = ['client', 'base']) => channel.emit('registryUpdated', { scope, key, value })

/** Requests wait here until the test answers them. */
let requests: { endpoint: string, params: { key?: string, value?: unknown }, answer: (result?: unknown) => Promise<void>, fail: (error?: object) => Promise<void> }[]

/**
 * Lets promises and timers that are already due run, but not the store's first fetch at 1 ms.
 * That's why `requests[0]` is a write in tests that only settle.
 */
async function settle() {
  await vi.advanceTimersByTimeAsync(0)
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  channel.removeAllListeners()
  stream.removeAllListeners()
  mocks.account = { id: 'amy' }
  requests = []
  mocks.apiRequest.mockImplementation((endpoint, params) => new Promise((resolve, reject) => requests.push({
    endpoint,
    params,
    answer(result) {
      resolve(result)
      return settle()
    },
    // Without an argument this is a lost answer, as the error has no `code`. Both ways of ending a
    // request settle, so what it sets off is in `requests` once they are awaited.
    fail(error = new Error('no')) {
      reject(error)
      return settle()
    },
  })))
})

const atFirst = { colour: null, choice: { src: 'home' }, places: [], tool: 'pen', memo: '', tags: ['a'] }

// Damage is met at three depths: text that isn't JSON, JSON that isn't a record, and a record with
// values of the wrong type. Each falls back to the default for that name alone.
it.each([
  ['its own place', { 'base': '{"colour":"blue","places":[{"id":1}],"memo":"not from here"}', 'base::amy': '{"tool":"brush"}' }, { colour: 'blue', places: [{ id: 1 }], tool: 'brush' }],
  ['no damaged storage', { 'base::cache::amy': 'damaged', 'base': '5', 'base::unsaved::amy': '"damaged"' }, {}],
  ['no damaged entry', { 'base': '{"choice":null,"places":[null],"colour":5}', 'base::amy': '{"tool":null}', 'base::unsaved::amy': '{"memo":null}' }, {}],
])('takes each value from %s', (_, stored, values) => {
  for (const [key, text] of Object.entries(stored))
    localStorage.setItem(`panvex::${key}`, text)
  vi.spyOn(console, 'warn').mockReturnValue()
  expect(new PreferenceStore('base', definitions).state).toEqual({ ...atFirst, ...values })
})

// Without an account there is no storage key for `tool` and `memo` and nothing to send them with.
// They change in memory only, so one storage entry remains.
it('keeps nothing of a visitor but what belongs to the device', () => {
  mocks.account = null
  const store = new PreferenceStore('base', definitions)
  store.set('colour', 'blue')
  store.set('tool', 'brush')
  store.set('memo', 'hello')
  expect(store.reactiveState.memo.value).toBe('hello')
  expect([localStorage.length, kept('panvex::base'), requests]).toEqual([1, { colour: 'blue' }, []])
})

it('adds to a list without changing the old one', () => {
  const store = new PreferenceStore('base', definitions)
  const before = store.state.tags
  store.push('tags', 'b')
  expect([before, store.state.tags]).toEqual([['a'], ['a', 'b']])
})

describe('with the account\'s registry', () => {
  // `memo` is set while the registry's answer is under way, so the old value in that answer loses.
  // `tags` is missing from the answer and returns to its default, and the cache is rebuilt without
  // `gone`.
  it('takes its values over, except for what changed meanwhile', async () => {
    localStorage.setItem('panvex::base::cache::amy', '{"tags":["old"],"gone":1}')
    const store = new PreferenceStore('base', definitions)
    await vi.advanceTimersByTimeAsync(1)
    store.set('memo', 'new')
    await requests.find(r => r.endpoint === 'i/registry/get-all')!.answer({ memo: 'old' })
    expect(store.state).toMatchObject({ memo: 'new', tags: ['a'] })
    expect(kept('panvex::base::cache::amy')).toEqual({ memo: 'new' })
  })

  it('takes nothing of another type for a value', async () => {
    const store = new PreferenceStore('base', definitions)
    await vi.advanceTimersByTimeAsync(1)
    await requests[0]!.answer({ memo: { text: 'x' }, tags: 'all' })
    tellAll('tags', [5])
    expect(store.state).toMatchObject({ memo: '', tags: ['a'] })
    // The cache holds the registry's `memo` as it came, a record, so a new store has to check the
    // type again when it reads it.
    expect(new PreferenceStore('base', definitions).state).toMatchObject({ memo: '', tags: ['a'] })
  })

  it('takes a refused value back, to what the server has, and says why', async () => {
    const store = new PreferenceStore('base', definitions)
    store.set('memo', 'one')
    const stays = store.save('memo', 'two')
    await settle()
    // Ignored, since the echoes of both writes are still awaited. After the refusal the store
    // therefore has to ask the registry to learn of this value.
    tellAll('memo', 'from elsewhere')
    await requests[0]!.fail({ code: 'NO' })
    // Refusing 'one' changes nothing, because 'two' has taken its place already. Only the refusal
    // of the latest write takes the value back.
    expect([store.state.memo, mocks.showError.mock.calls]).toEqual(['two', []])
    await requests[1]!.fail({ code: 'NO' })
    await requests.at(-1)!.answer({ memo: 'from elsewhere' })
    expect([store.reactiveState.memo.value, kept('panvex::base::cache::amy').memo]).toEqual(['from elsewhere', 'from elsewhere'])
    expect(await stays).toBe(false)
    // The dialogs are imported only when needed, so the message may come after the promise has
    // resolved.
    await vi.waitFor(() => expect(mocks.showError).toHaveBeenCalledExactlyOnceWith({ code: 'NO' }))
  })

  it('takes refused values back, also when the registry then says nothing', async () => {
    const store = new PreferenceStore('base', definitions)
    store.set('tags', ['mine'])
    store.set('tags', ['mine', 'too'])
    await settle()
    // The list grows during the loop: failing the first write releases the second, and refusing
    // that one brings the fetch, which fails as well. What remains is the value from before both
    // writes, `['a']`.
    for (const request of requests)
      await request.fail(request.endpoint === 'i/registry/set' ? { code: 'NO' } : undefined)
    expect([store.state.tags, kept('panvex::base::cache::amy').tags]).toEqual([['a'], ['a']])
  })

  it('takes a value back that is refused only when it\'s sent once more', async () => {
    const store = new PreferenceStore('base', definitions)
    store.set('tags', ['written on the train'])
    await settle()
    await requests[0]!.fail()
    // The server still has the former value, so the write counts as missing and goes out again. A
    // refusal now must lead back to `['a']`, not to the value that was kept as unsaved.
    await requests.at(-1)!.answer({ tags: ['a'] })
    expect(requests.at(-1)!.params.value).toEqual(['written on the train'])
    await requests.at(-1)!.fail({ code: 'NO' })
    expect([store.state.tags, kept('panvex::base::cache::amy').tags]).toEqual([['a'], ['a']])
  })

  describe.each(['the next connection', 'a reload', 'a lost answer alone'])('with %s', (moment) => {
    // With 'old' cached, the server's answer decides. 'old' is the former value and 'begun on the
    // train' one that was sent, so the latest goes out again. 'written on the train' has arrived,
    // and 'from the phone' is neither, so somebody else wrote it.
    it.each([
      ['sends once more what nobody answered', 'old', 'written on the train'],
      ['sends what came after a value that got there', 'begun on the train', 'written on the train'],
      ['keeps what got there', 'written on the train', 'written on the train'],
      ['leaves what another device has written meanwhile', 'from the phone', 'from the phone'],
    ])('%s', async (_, onServer, expected) => {
      localStorage.setItem('panvex::base::cache::amy', '{"memo":"old"}')
      let store = new PreferenceStore('base', definitions)
      // Drops the fetch from the start, so that the only ones left come from the lost answers or
      // from the moment under test.
      vi.clearAllTimers()
      store.set('memo', 'begun on the train')
      store.set('memo', 'written on the train')
      await settle()
      // Failing the first write sends the second, which this same loop then reaches. The fetches
      // that follow stay unanswered.
      for (const request of requests) {
        if (request.endpoint === 'i/registry/set')
          await request.fail()
      }

      if (moment === 'a reload')
        store = new PreferenceStore('base', definitions)
      else if (moment === 'the next connection')
        stream.emit('_reconnected_')
      await vi.advanceTimersByTimeAsync(1)
      expect(requests.at(-1)!.endpoint).toBe('i/registry/get-all')
      await requests.at(-1)!.answer({ memo: onServer, tags: ['from elsewhere'] })
      expect(store.state).toMatchObject({ memo: expected, tags: ['from elsewhere'] })
      // When nothing is sent again, the last request is still the fetch, which has no `value`.
      expect(requests.at(-1)!.params.value).toBe(expected === onServer ? undefined : expected)
    })
  })

  // Both windows share one entry for unsaved values. Each merges its own name into what is stored
  // there, so neither erases the other's.
  it('keeps for the next start what two windows couldn\'t send', async () => {
    const [one, other] = [new PreferenceStore('base', definitions), new PreferenceStore('base', definitions)]
    one.set('memo', 'mine')
    other.set('tags', ['b'])
    await settle()
    for (const request of requests.splice(0))
      await request.fail()
    const next = new PreferenceStore('base', definitions)
    await vi.advanceTimersByTimeAsync(1)
    await requests.at(-1)!.answer({})
    expect(next.state).toMatchObject({ memo: 'mine', tags: ['b'] })
  })

  it('follows other windows of this browser', () => {
    const store = new PreferenceStore('base', definitions)
    store.set('colour', 'blue')
    localStorage.setItem('panvex::base::amy', '{"tool":"brush"}')
    // Browsers fire this event only in the other windows, so it's dispatched by hand. Only the
    // place whose key it names is read again, and `colour` stays.
    dispatchEvent(new StorageEvent('storage', { key: 'panvex::base::amy' }))
    expect(store.state).toMatchObject({ colour: 'blue', tool: 'brush' })
  })

  it('keeps what is a window\'s own for its next load, also when a phone drops it in the background', () => {
    const viewed = { view: { where: 'device' as const, default: 'list', isOfWindow: true } }
    new PreferenceStore('views', viewed).set('view', 'grid')
    document.dispatchEvent(new Event('visibilitychange'))
    // Another window's choice replaces the shared entry, but 'grid' was kept in the session
    // storage when the visibility changed, and that goes first.
    localStorage.setItem('panvex::views', '{"view":"map"}')
    expect(new PreferenceStore('views', viewed).state.view).toBe('grid')
  })

  it('follows other devices, in its own scope only', () => {
    const store = new PreferenceStore('base', definitions)
    tellAll('memo', 'deck', ['client', 'deck'])
    tellAll('unknown', 1)
    // A name that belongs to the device isn't taken from the registry, even in the right scope.
    tellAll('colour', 'black')
    expect(store.state).toMatchObject({ memo: '', colour: definitions.colour.default })
    tellAll('memo', 'from elsewhere')
    expect([store.reactiveState.memo.value, kept('panvex::base::cache::amy')]).toEqual(['from elsewhere', { memo: 'from elsewhere' }])
  })

  it('ends with the server\'s last value, however fast two devices write', async () => {
    const store = new PreferenceStore('base', definitions)
    store.set('memo', 'one')
    store.set('memo', 'two')
    await settle()
    const writes = () => requests.map(r => r.params.value)
    // Writes of one name go out one at a time: 'two' waits for the answer to 'one'.
    expect(writes()).toEqual(['one'])
    await requests[0]!.answer()
    expect(writes()).toEqual(['one', 'two'])
    // 'one' and 'two' are taken as echoes, in that order. 'older' and 'between' come while an echo
    // is awaited and are skipped, and 'later' is the first to find none awaited.
    for (const [reported, shown] of [['older', 'two'], ['one', 'two'], ['between', 'two'], ['two', 'two'], ['later', 'later']]) {
      tellAll('memo', reported)
      expect(store.state.memo).toBe(shown)
    }
  })

  // If an echo that won't come were awaited for good, the store would ignore other devices from
  // then on. The ten seconds count from the answer, not from the write.
  it.each([
    ['the write fails', () => requests[0]!.fail()],
    ['the connection was lost', () => stream.emit('_reconnected_')],
    ['ten seconds pass after the answer', () => requests[0]!.answer().then(() => vi.advanceTimersByTimeAsync(10_000))],
  ])('stops waiting for its own change when %s', async (_, end) => {
    const store = new PreferenceStore('base', definitions)
    store.set('memo', 'mine')
    await settle()
    await end()
    tellAll('memo', 'theirs')
    expect(store.state.memo).toBe('theirs')
  })
})
