import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { $i, renewAccount, updateAccount } from '@/core/account/account'
import { APIClient } from '@/core/api/request'
import { appStream } from '@/core/stream/appStream'
import FormFields from '@/ui/form/FormFields.vue'
import { useAccountFields } from './useAccountFields'

vi.mock('@/core/popups/dialogs', () => ({ showError: vi.fn() }))
vi.hoisted(() => {
  localStorage.setItem('account', JSON.stringify({ id: 'amy', token: 'secret' }))
})

beforeEach(() => {
  sessionStorage.clear()
  vi.stubGlobal('fetch', async () => new Response('{}'))
  updateAccount({ name: 'Amy', isCat: false, isBot: false })
})

const refusal = () => new APIClient({ origin: '', fetch: async () => new Response('{"error":{"code":"NO"}}', { status: 400 }) }).request('i')

function mountProfile() {
  const answers: ((answer?: Promise<any>) => void)[] = []
  const sent: any[] = []
  const send = vi.fn((fields: any) => {
    sent.push(fields)
    return renewAccount(new Promise<any>(resolve => answers.push((answer = Promise.resolve(fields)) => resolve(answer))))
  })
  const Page = defineComponent(() => {
    const { values } = useAccountFields(() => {
      const { name, isCat, isBot } = $i!
      return { name, isCat, isBot }
    }, send)
    return () => h(FormFields, { values, fields: {
      name: { type: 'string', manualSave: true },
      isCat: { type: 'boolean' },
      isBot: { type: 'boolean', shown: () => values.isCat },
    } } as any)
  })
  const page = mount(Page)
  const answer = async (result?: Promise<any>) => {
    result?.catch(() => {})
    answers.shift()!(result)
    await flushPromises()
  }
  const type = (text: string) => page.get('input:not([role])').setValue(text)
  const press = async () => {
    await page.get('button').trigger('click')
    await flushPromises()
  }
  const toggle = async () => {
    await page.get('[role=switch]').trigger('change')
    await flushPromises()
  }
  const shown = () => ({
    name: page.get<HTMLInputElement>('input:not([role])').element.value,
    unsaved: page.find('button').exists(),
    isCat: page.get<HTMLInputElement>('[role=switch]').element.checked,
  })
  return { sent, answer, type, press, toggle, shown }
}

it('takes a refused switch back, and leaves refused text in its field to be sent again', async () => {
  const { sent, answer, type, press, toggle, shown } = mountProfile()
  await toggle()
  expect(shown().isCat).toBe(true)
  await answer(refusal())
  expect(shown().isCat).toBe(false)

  await type('Amy!')
  await press()
  expect(shown()).toMatchObject({ name: 'Amy!', unsaved: false })
  await answer(refusal())
  expect(shown()).toMatchObject({ name: 'Amy!', unsaved: true })

  await toggle()
  expect(sent.at(-1)).toEqual({ name: 'Amy', isCat: true, isBot: false })
  await answer()
  await press()
  expect(sent.at(-1)).toEqual({ name: 'Amy!', isCat: true, isBot: false })
  await answer()
  expect(shown()).toEqual({ name: 'Amy!', unsaved: false, isCat: true })
})

it('saves once at a time, loses nothing that is typed meanwhile and follows other windows', async () => {
  const { sent, answer, type, press, toggle, shown } = mountProfile()
  await type('Amy 1')
  await press()
  await type('Amy 12')
  await toggle()
  expect(sent).toHaveLength(1)
  updateAccount({ isBot: true })
  await answer(Promise.resolve({ name: 'Amy 1' }))
  expect(shown()).toEqual({ name: 'Amy 12', unsaved: true, isCat: true })
  expect(sent.slice(1)).toEqual([{ name: 'Amy 1', isCat: true, isBot: true }])
  await answer()
  await press()
  await answer()
  updateAccount({ name: 'Amy of the phone' })
  await flushPromises()
  expect(shown()).toEqual({ name: 'Amy of the phone', unsaved: false, isCat: true })
})

it('takes a refused switch back while something else waits for its turn', async () => {
  const { sent, answer, type, press, toggle, shown } = mountProfile()
  await toggle()
  await type('Amy!')
  await press()
  await answer(refusal())
  expect([shown().isCat, sent.at(-1)]).toEqual([false, { name: 'Amy!', isCat: false, isBot: false }])
})

const lost = new TypeError('Failed to fetch')

it('shows what the server has when an answer was lost', async () => {
  const { answer, toggle, shown } = mountProfile()
  await toggle()
  await answer(Promise.reject(lost))
  expect(shown().isCat).toBe(false)
  await toggle()
  vi.stubGlobal('fetch', async () => new Response('{"isCat":true}'))
  await answer(Promise.reject(lost))
  expect(shown().isCat).toBe(true)
})

it.each([
  ['sends what was chosen without a connection with the next one', { name: 'Amy of the phone' }, [{ name: 'Amy of the phone', isCat: true, isBot: false }]],
  ['leaves what has been chosen elsewhere meanwhile', { isCat: true }, []],
])('%s', async (_, elsewhere, expected) => {
  const { sent, toggle, shown } = mountProfile()
  vi.stubGlobal('fetch', vi.fn(async () => new Response(JSON.stringify(elsewhere))).mockRejectedValueOnce(lost))
  await toggle()
  expect([shown().isCat, sent.length]).toEqual([true, 0])
  appStream.emit('_connected_')
  await flushPromises()
  expect(sent).toEqual(expected)
})
