import seedrandom from 'seedrandom'
import { expect, it, vi } from 'vitest'
import { PreferenceStore } from './PreferenceStore'

const mocks = await vi.hoisted(async () => {
  const { EventEmitter } = await import('eventemitter3')
  return { apiRequest: vi.fn(), stream: new EventEmitter(), channel: new EventEmitter() }
})
const { stream, channel } = mocks
vi.mock('../account/account', () => ({ $i: { id: 'amy' } }))
vi.mock('../api/request', () => ({ apiRequest: mocks.apiRequest, isAPIError: (error: object) => 'code' in error }))
vi.mock('../popups/dialogs', () => ({ showError: vi.fn() }))
vi.mock('../stream/appStream', () => ({ appStream: mocks.stream, mainChannelConnection: mocks.channel }))

const definitions = { memo: { where: 'account' as const, default: 'first' } }

/** Somebody writes a memo on the laptop and on the phone, and the network does what it likes. Gives what is wrong at the end, if anything. */
async function tell(seed: string): Promise<string | undefined> {
  const chance = seedrandom(seed)
  const among = <T>(things: readonly T[]) => things[Math.floor(chance() * things.length)]!
  const story: string[] = []
  const settle = () => vi.advanceTimersByTimeAsync(0)

  // ---- The server

  let saved = 'first'
  let isConnected = true
  /** What is on its way to the laptop: answers one by one, news in their order. */
  const answers: (() => void)[] = []
  const news: (() => void)[] = []
  let isWell = false
  /** what was written last, if that was on the laptop and nobody has refused it */
  let wished: string | undefined
  function write(value: string) {
    saved = value
    if (isConnected)
      news.push(() => channel.emit('registryUpdated', { scope: ['client', 'base'], key: 'memo', value }))
  }
  mocks.apiRequest.mockImplementation((endpoint: string, { value }: { value: string }) => new Promise((resolve, reject) => {
    const fate = isWell ? 'taken' : among(['taken', 'taken', 'taken', 'refused', 'lost on its way', 'its answer lost'] as const)
    story.push(`${endpoint} ${value ?? ''}: ${fate}`)
    const had = { memo: saved }
    if (endpoint === 'i/registry/set' && (fate === 'taken' || fate === 'its answer lost'))
      write(value)
    if (fate === 'refused' && value === wished)
      wished = undefined
    answers.push(() => fate === 'taken' ? resolve(had) : reject(fate === 'refused' ? { code: 'NO' } : new TypeError('Failed to fetch')))
  }))

  const open = () => new PreferenceStore('base', definitions)
  let store = open()
  let count = 0
  const acts = {
    writes() {
      const value = `laptop ${++count}`
      // Whoever doesn't know what the phone has written may lose to it.
      wished = wished || (store.state.memo === saved && !news.length) ? value : undefined
      store.set('memo', value)
    },
    phone() {
      wished = undefined
      write(`phone ${++count}`)
    },
    answer: () => answers.splice(Math.floor(chance() * answers.length), 1)[0]?.(),
    hears: () => news.shift()?.(),
    waits: () => vi.advanceTimersByTimeAsync(1),
    async waitsLong() {
      // News don't take that long.
      news.splice(0).forEach(hear => hear())
      await vi.advanceTimersByTimeAsync(11_000)
    },
    reconnects() {
      isConnected = !isConnected
      news.length = 0
      stream.emit(isConnected ? '_connected_' : '_disconnected_')
      if (isConnected)
        stream.emit('_reconnected_')
    },
    reload() {
      // Whoever leaves before the answer has been asked whether they want to.
      if (answers.length)
        wished = undefined
      vi.clearAllTimers()
      stream.removeAllListeners()
      channel.removeAllListeners()
      answers.length = 0
      news.length = 0
      isConnected = true
      store = open()
    },
  }
  const weights = ['writes', 'writes', 'phone', 'answer', 'answer', 'answer', 'hears', 'hears', 'hears', 'waits', 'waitsLong', 'reconnects', 'reload'] as const
  for (let turn = 0; turn < 25; turn++) {
    const act = among(weights)
    await acts[act]()
    await settle()
    story.push(`${act}: ${store.state.memo} / ${saved}`)
  }
  isWell = true
  if (isConnected)
    await acts.reconnects()
  await acts.reconnects()
  for (let i = 0; i < 50; i++) {
    answers.shift()?.()
    await settle()
    if (!answers.length)
      news.shift()?.()
    await settle()
  }
  await acts.waitsLong()
  const shown = store.state.memo
  stream.removeAllListeners()
  channel.removeAllListeners()
  localStorage.clear()
  return shown === saved && (wished ?? saved) === saved ? undefined : [seed, ...story, `wished ${wished}, shown ${shown}, saved ${saved}`].join('\n')
}

it('ends with the same value everywhere, whatever the network does', async () => {
  vi.useFakeTimers()
  for (let seed = Number(process.env.FROM ?? 0); seed < Number(process.env.SERIES ?? 1000); seed++)
    expect(await tell(`memo ${seed}`)).toBeUndefined()
})
