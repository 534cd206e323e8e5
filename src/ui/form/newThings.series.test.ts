import { flushPromises, mount } from '@vue/test-utils'
import seedrandom from 'seedrandom'
import { expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { APIClient } from '@/core/api/request'
import { useForm } from './useForm'

vi.mock('@/core/popups/dialogs', () => ({ askConfirm: async () => ({ canceled: false }), showError: vi.fn() }))

const refusal = await new APIClient({ origin: '', fetch: async () => new Response('{"error":{"code":"NO"}}', { status: 400 }) }).request('i').catch(error => error)

interface Thing { name: string, isOpen: boolean }

/**
 * Somebody makes one thing after the other with the same form, often one that says what another says, too. Answers are lost,
 * and they press again. Gives what is wrong, if anything.
 */
async function tell(seed: string): Promise<string | undefined> {
  const chance = seedrandom(seed)
  const among = <T>(things: readonly T[]) => things[Math.floor(chance() * things.length)]!
  const story: string[] = []
  /** what the server has, each with the number of the one that was meant */
  const made: (Thing & { id: string, meant: number })[] = []
  /** how the one that is being written differs from others that say the same */
  let meant = 1
  const newId = () => String(made.length).padStart(3, '0')

  async function save({ id, ...thing }: Thing & { id?: string }): Promise<void> {
    const fate = thing.name ? among(['taken', 'taken', 'refused', 'lost on its way', 'its answer lost', 'its answer lost'] as const) : 'refused'
    story.push(`sent ${JSON.stringify({ id, ...thing })}: ${fate}`)
    if (!id && (fate === 'taken' || fate === 'its answer lost'))
      made.push({ ...thing, name: thing.name.trim(), id: newId(), meant })
    if (fate !== 'taken')
      throw fate === 'refused' ? refusal : new TypeError('Failed to fetch')
  }

  /** Some forms show what they have made, and make the like of it at the next press. */
  const isEmptiedThen = among([true, false])
  const blank = { name: '', isOpen: true }
  const setup = () => useForm({ name: {}, isOpen: {} }, { load: async () => blank, save, isNew: true, others: async () => [...made].reverse().slice(0, 10) })
  let form!: ReturnType<typeof setup>
  const open = () => mount(defineComponent(() => {
    form = setup()
    void form.load()
    return () => h('form')
  }))
  let page = open()
  await flushPromises()

  const acts = {
    types: () => form.values.name = among(['tea', 'tea ', 'soup']),
    switches: () => form.values.isOpen = !form.values.isOpen,
    beginsAnew: () => form.draft.discard(),
    async reloads() {
      page.unmount()
      page = open()
      await flushPromises()
    },
    async saves() {
      const { name, isOpen } = form.values
      const isTaken = await form.save()
      const same = made.filter(thing => thing.meant === meant && thing.name === name.trim() && thing.isOpen === isOpen)
      if (same.length > 1 || (isTaken && !same.length))
        story.push(`problem: ${same.length} of ${name}`)
      if (isTaken) {
        meant++
        if (isEmptiedThen)
          await form.load()
      }
    },
  }
  for (let turn = 0; turn < 25; turn++) {
    const act = among(['types', 'switches', 'beginsAnew', 'reloads', 'saves', 'saves', 'saves'] as const)
    const wasEdited = form.isEdited()
    await acts[act]()
    await flushPromises()
    // Whoever has emptied the form thinks of another one.
    if (!form.isEdited() && (act === 'reloads' || (wasEdited && act !== 'saves')))
      meant++
    story.push(`${act}: ${JSON.stringify(form.values)} / ${JSON.stringify(made)}`)
  }
  form.forget()
  page.unmount()
  return story.some(line => line.startsWith('problem')) ? [seed, ...story].join('\n') : undefined
}

it('makes each new thing once, whatever the network does, and another one that says the same', async () => {
  for (let seed = Number(process.env.FROM ?? 0); seed < Number(process.env.SERIES ?? 300); seed++)
    expect(await tell(`new ${seed}`)).toBeUndefined()
})
