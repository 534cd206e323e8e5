import { flushPromises, mount } from '@vue/test-utils'
import seedrandom from 'seedrandom'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, shallowRef } from 'vue'
import { APIClient } from '@/core/api/request'
import { askYesNo } from '@/core/popups/dialogs'
import { lines } from './conversions'
import { useForm } from './useForm'

vi.mock('@/core/popups/dialogs', () => ({ askYesNo: vi.fn(), showError: vi.fn() }))
beforeEach(() => sessionStorage.clear())

const refusal = await new APIClient({ origin: '', fetch: async () => new Response('{"error":{"code":"NO"}}', { status: 400 }) }).request('i').catch(error => error)
const lost = new TypeError('Failed to fetch')

interface Saved { text: string, hosts: string[], isOpen: boolean }

const fields = { text: {}, hosts: { convert: lines }, isOpen: {} }

/**
 * Somebody works on a form, a colleague on the same record, and the network does what it likes. Gives what is wrong at the
 * end, if anything.
 */
async function tell(seed: string): Promise<string | undefined> {
  const chance = seedrandom(seed)
  const among = <T>(things: readonly T[]) => things[Math.floor(chance() * things.length)]!
  const story: string[] = []

  /** as the server has it */
  let saved: Saved = { text: 'first', hosts: ['old'], isOpen: true }

  // ---- What people expect

  /** the person's own wish, until it's saved or somebody else's has taken its place */
  let wishedText: string | undefined
  let basis = saved.text
  const presses: { text?: string, isOut?: true }[] = []
  /** What stands there is nobody's wish any more once it's saved, and nothing else is on its way. */
  function forgetFulfilled() {
    if (wishedText === basis && presses.every(({ text }) => text === undefined || text === basis))
      wishedText = undefined
  }
  /** They learn what is saved, and perhaps by which press. */
  function seen(text: string, press: number) {
    if (wishedText !== undefined && press < 0)
      return
    basis = text
    presses.splice(0, press + 1)
    forgetFulfilled()
  }
  let isOpen = saved.isOpen
  const hosts = { mine: new Set<string>(), theirs: new Set(['old']) }
  const problems: string[] = []

  let colleagueWrote = false
  vi.mocked(askYesNo).mockImplementation(async () => {
    if (!colleagueWrote)
      problems.push('asked though nobody else was there')
    colleagueWrote = false
    const canceled = among([true, false])
    story.push(canceled ? 'takes theirs' : 'keeps their own')
    if (canceled) {
      wishedText = undefined
      basis = saved.text
      presses.forEach(press => press.text = undefined)
    }
    return { canceled } as Awaited<ReturnType<typeof askYesNo>>
  })

  // ---- The server

  /** the steps of the requests that wait for the network */
  const steps: (() => void)[] = []
  const step = () => new Promise<void>(resolve => steps.push(resolve))
  /** Between the look at what is saved and the request that changes it nobody can tell who comes first. */
  let isSending = false

  async function save(changes: Saved): Promise<void> {
    const fate = among(['taken', 'taken', 'taken', 'refused', 'lost on its way', 'its answer lost'] as const)
    story.push(`sent ${JSON.stringify(changes)}: ${fate}`)
    if (fate === 'taken' || fate === 'its answer lost')
      saved = { ...changes, text: changes.text.trim(), hosts: changes.hosts.filter(Boolean) }
    isSending = false
    const press = presses.find(press => !press.isOut)!
    press.isOut = true
    await step()
    if (fate === 'refused') {
      presses.splice(presses.indexOf(press), 1)
      forgetFulfilled()
    }
    if (fate !== 'taken')
      throw fate === 'refused' ? refusal : lost
    seen(changes.text, presses.indexOf(press))
  }

  /** Some forms follow a record of their window, which the stream keeps up to date. */
  const isFollowing = among([true, false])
  const known = shallowRef(saved)
  function hear() {
    known.value = { ...saved, hosts: [...saved.hosts] }
    seen(saved.text, presses.findLastIndex(({ text, isOut }) => isOut && text === saved.text))
  }

  async function load(): Promise<Saved> {
    await step()
    isSending = true
    hear()
    // Whatever else has gone out never got there.
    presses.splice(0, presses.findLastIndex(({ isOut }) => isOut) + 1)
    forgetFulfilled()
    return known.value
  }

  // ---- The person

  let form!: ReturnType<typeof setup>
  const setup = () => useForm<Saved, typeof fields>(fields, isFollowing
    ? { read: () => known.value, load: async () => void await load(), save: changes => save(changes).then(hear) }
    : { load, save })
  const open = () => mount(defineComponent(() => {
    form = setup()
    void form.load()
    return () => h('form')
  }))
  async function settle() {
    while (steps.length) {
      steps.shift()!()
      await flushPromises()
    }
  }
  let page = open()
  await settle()
  isSending = false

  let count = 0
  const acts: Record<string, () => unknown> = {
    types: () => {
      form.values.text = wishedText = among([`text ${++count}`, basis, `${form.values.text} more`])
      forgetFulfilled()
    },
    lists: () => {
      const host = among(['a', 'b', 'c'])
      const list = form.values.hosts.split('\n').filter(Boolean)
      if (hosts.mine.delete(host))
        form.values.hosts = list.filter(other => other !== host).join('\n')
      else
        form.values.hosts = [...list, (hosts.mine.add(host), host)].join('\n')
    },
    switches: () => {
      form.values.isOpen = isOpen = !isOpen
    },
    saves: () => {
      presses.push({ text: wishedText })
      void form.save()
    },
    waits: () => steps.shift()?.(),
    waitsLong: settle,
  }
  const weights = ['types', 'types', 'lists', 'lists', 'switches', 'saves', 'saves', 'saves', 'waits', 'waits', 'waits', 'waitsLong', 'colleague', 'reload']
  for (let turn = 0; turn < 20; turn++) {
    const act = among(weights)
    if (act === 'colleague') {
      if (isSending)
        continue
      const host = among(['x', 'y'])
      if (!hosts.theirs.delete(host))
        hosts.theirs.add(host)
      saved = { ...saved, hosts: [...saved.hosts.filter(other => other !== host), ...hosts.theirs.has(host) ? [host] : []] }
      if (among([true, false])) {
        saved.text = `theirs ${++count}`
        colleagueWrote = true
      }
      if (isFollowing && among([true, false]))
        hear()
    }
    else if (act === 'reload') {
      await settle()
      // Switches aren't kept.
      page.unmount()
      page = open()
      await settle()
      isSending = false
      isOpen = form.values.isOpen
    }
    else {
      await acts[act]!()
    }
    await flushPromises()
    story.push(`${act}: ${JSON.stringify(form.values)} / ${JSON.stringify(saved)}`)
  }

  // In the end the network is well, and they save until it's taken.
  for (let tries = 0, isTaken = false; !isTaken && tries < 50; tries++) {
    presses.push({ text: wishedText })
    const saving = form.save()
    await settle()
    isTaken = await saving
  }
  await settle()
  const expected = { hosts: [...hosts.mine, ...hosts.theirs].sort().join(), isOpen, text: wishedText?.trim() ?? saved.text }
  const there = { hosts: [...saved.hosts].sort().join(), isOpen: saved.isOpen, text: saved.text }
  const shown = { hosts: form.values.hosts.split('\n').sort().join(), isOpen: form.values.isOpen, text: form.values.text }
  page.unmount()
  sessionStorage.clear()
  if (JSON.stringify(expected) !== JSON.stringify(there))
    problems.push(`expected ${JSON.stringify(expected)}, saved ${JSON.stringify(there)}`)
  if (JSON.stringify(there) !== JSON.stringify(shown) || form.isEdited())
    problems.push(`shown ${JSON.stringify(shown)}, saved ${JSON.stringify(there)}`)
  return problems.length ? [seed, ...story, ...problems].join('\n') : undefined
}

it('brings everybody\'s changes together, whatever the network does', async () => {
  for (let seed = Number(process.env.FROM ?? 0); seed < Number(process.env.SERIES ?? 1000); seed++)
    expect(await tell(`form ${seed}`)).toBeUndefined()
})
