/*
 * Plays random stories in which `useAccountFields` sends changes of three flags to a pretended
 * server over an unreliable network. One generator decides on acts and fates, so a seed tells the
 * same story again. Requests halt at `steps` until something lets them go on, `expected` keeps
 * what the server should end up with, and `problems` gathers what went wrong. A failed story comes
 * back as text that begins with its seed.
 */
import { flushPromises, mount } from '@vue/test-utils'
import seedrandom from 'seedrandom'
import { afterAll, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { $i, updateAccount } from '@/core/account/account'
import { catchUpWithAccount } from '@/core/account/catchUp'
import { changeAccountQuietly } from './changeAccount'
import { useAccountFields } from './useAccountFields'

vi.mock('@/core/popups/dialogs', () => ({ tellingFailure: (promise: Promise<unknown>) => promise }))
// Hoisted above the imports, so that the account is in the storage before the modules are loaded.
vi.hoisted(() => {
  localStorage.setItem('account', JSON.stringify({ id: 'amy', token: 'secret' }))
})
afterAll(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const fields = ['isLocked', 'noCrawle', 'isExplorable'] as const
type Flags = Record<typeof fields[number], boolean>

/**
 * Somebody flips switches, another device does, too, and the network does what it likes. Gives what is wrong at the end, if
 * anything.
 */
async function tell(seed: string): Promise<string | undefined> {
  const chance = seedrandom(seed)
  const among = <T>(things: readonly T[]) => things[Math.floor(chance() * things.length)]!
  const story: string[] = []

  // ---- The server, and the stream that tells of each change

  let saved: Flags = { isLocked: false, noCrawle: false, isExplorable: true }
  // The account outlives a story, so each one first puts the flags back.
  updateAccount(saved)
  let isConnected = true
  const change = (changes: Partial<Flags>) => {
    saved = { ...saved, ...changes }
    if (isConnected)
      updateAccount(saved)
  }

  /** the steps of the requests that wait for the network */
  const steps: (() => void)[] = []
  const step = () => new Promise<void>(resolve => steps.push(resolve))
  let isWell = false
  /** what the server should have in the end: of each field what was chosen last, here or elsewhere, and has got there */
  const expected = { ...saved }
  /** what somebody has chosen here, and hasn't gone out */
  let wishes: Partial<Flags>[] = []
  const problems: string[] = []

  // A request halts twice: before the server acts, and before its answer arrives. Other changes
  // can slip in at both points.
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    await step()
    const { i: _, ...changes } = JSON.parse(body as string) as Partial<Flags> & { i: string }
    const fate = isWell ? 'taken' : among(['taken', 'taken', 'refused', 'lost on its way', 'its answer lost'] as const)
    story.push(`${url} ${JSON.stringify(changes)}: ${fate}`)
    const [name] = Object.keys(changes) as (keyof Flags)[]
    if (name) {
      // A request must carry something that was chosen here. It also settles the older wishes for
      // its field: with `isLocked` chosen as true and then false, a request with false removes
      // both, and one with true that came after it would be a problem.
      const place = wishes.findIndex(wish => JSON.stringify(wish) === JSON.stringify(changes))
      if (place < 0)
        problems.push(`nobody has chosen ${JSON.stringify(changes)}`)
      wishes = wishes.filter((wish, index) => index > place || !(name in wish))
    }
    if (fate === 'taken' || fate === 'its answer lost') {
      Object.assign(expected, changes)
      change(changes)
    }
    // Written down before the second halt, so the answer may be out of date when it arrives.
    const answer = JSON.stringify(saved)
    await step()
    if (fate === 'its answer lost' || fate === 'lost on its way')
      throw new TypeError('Failed to fetch')
    return fate === 'refused' ? new Response('{"error":{"code":"NO"}}', { status: 429 }) : new Response(answer)
  })

  // ---- The person

  let flags!: Flags
  const page = mount(defineComponent(() => {
    flags = useAccountFields((): Flags => ({ isLocked: $i!.isLocked, noCrawle: $i!.noCrawle!, isExplorable: $i!.isExplorable! }), changeAccountQuietly)
    return () => h('form')
  }))
  async function settle() {
    while (steps.length) {
      steps.shift()!()
      await flushPromises()
    }
  }
  function flip(name: keyof Flags) {
    flags[name] = !flags[name]
    wishes.push({ [name]: flags[name] })
    return flags[name]
  }

  const acts = {
    flips: () => void flip(among(fields)),
    // Lets any one of the waiting steps go on, not the oldest, so answers can overtake each other.
    // Does nothing when none waits.
    waits: () => steps.splice(Math.floor(chance() * steps.length), 1)[0]?.(),
    elsewhere: () => {
      const name = among(fields)
      expected[name] = !saved[name]
      change({ [name]: !saved[name] })
    },
    // While disconnected, the page isn't told of changes, so it has to catch up afterwards.
    connection: () => {
      isConnected = !isConnected
      if (isConnected)
        void catchUpWithAccount()
    },
  }
  for (let turn = 0; turn < 25; turn++) {
    const act = among(['flips', 'flips', 'flips', 'waits', 'waits', 'waits', 'waits', 'elsewhere', 'connection'] as const)
    acts[act]()
    await flushPromises()
    story.push(`${act}: ${JSON.stringify(flags)} / ${JSON.stringify(saved)}`)
  }

  // What is still out may fail even now. Only then does the network become well, so that whatever
  // the timers start is taken.
  if (!isConnected)
    acts.connection()
  await settle()
  isWell = true
  vi.runAllTimers()
  await settle()
  // Compared as text, which needs the same order of keys in `saved`, `flags` and `expected`.
  problems.push(...[saved, flags].map(found => JSON.stringify(found)).filter(found => found !== JSON.stringify(expected)))
  const last = among(fields)
  // Three flips without a pause, such as true, false, true: the last one must win, though the
  // queue may skip one that was overtaken.
  flip(last)
  flip(last)
  const wish = flip(last)
  await settle()
  if (saved[last] !== wish || flags[last] !== wish)
    problems.push(`${last} isn't ${wish}`)
  page.unmount()
  return problems.length ? [seed, ...story, `expected ${JSON.stringify(expected)}, not`, ...problems].join('\n') : undefined
}

it('changes what somebody has chosen and nothing else, and shows what the server has, whatever the network does', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.spyOn(console, 'warn').mockReturnValue()
  // `SERIES` is the seed to stop before, not a count: 40 for `FROM` and 41 for `SERIES` play only
  // seed 40.
  for (let seed = Number(process.env.FROM ?? 0); seed < Number(process.env.SERIES ?? 500); seed++)
    expect(await tell(`flags ${seed}`)).toBeUndefined()
})
