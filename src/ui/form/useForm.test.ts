/*
 * Checks how `useForm` brings together what people type and what is saved. `mountForm` gives a
 * form whose `record` can change behind its back, on a page that can be left and shown again;
 * `openForm` is for sources followed through `read`. The tests type, save or come back, then
 * compare the form's values with what the source was sent or holds.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent, h, KeepAlive, ref } from 'vue'
import { hasUnsaved } from '@/core/drafts/unsaved'
import { askYesNo } from '@/core/popups/dialogs'
import { inverted, lines } from './conversions'
import { useForm } from './useForm'

// `askYesNo` has no answer of its own, so a test that expects the question must give one.
// `askConfirm` agrees at once, without which `draft.discard()` would drop nothing.
vi.mock('@/core/popups/dialogs', () => ({ askYesNo: vi.fn(), askConfirm: async () => ({ canceled: false }), showError: vi.fn() }))

function mountForm() {
  const record = { name: 'Pruffo', disableRegistration: true, hosts: ['a.example', 'b.example'], swPublickey: 'k' }
  // Each load hands out a new copy, so a change to `record` reaches the form only when it asks
  // again. Saving doesn't touch `record`.
  const server = { load: vi.fn(async () => ({ ...record })), save: vi.fn(async (_: object): Promise<void> => {}) }
  let form!: ReturnType<typeof setup>
  const setup = () => useForm({
    name: {},
    openForAll: { read: 'disableRegistration', convert: inverted },
    hosts: { convert: lines },
    key: { read: 'swPublickey', write: 'swPublicKey' },
  }, server)
  const Page = defineComponent(() => {
    form = setup()
    return () => h('form')
  })
  const isShown = ref(true)
  // `onActivated` needs KeepAlive around the page; without it, coming back would mount a new form.
  const wrapper = mount(() => h(KeepAlive, () => isShown.value ? h(Page) : undefined))
  const comeBack = async () => {
    isShown.value = false
    await flushPromises()
    isShown.value = true
    await flushPromises()
  }
  return { record, server, form, comeBack, wrapper }
}

it('shows the record as people edit it, and sends it as the server wants it', async () => {
  const { server, form } = mountForm()
  await form.load()
  expect({ ...form.values }).toEqual({ name: 'Pruffo', openForAll: false, hosts: 'a.example\nb.example', key: 'k' })
  form.values.openForAll = true
  form.values.hosts = ''
  expect(await form.save()).toBe(true)
  expect(server.save).toHaveBeenLastCalledWith({ name: 'Pruffo', disableRegistration: false, hosts: [''], swPublicKey: 'k' })
  await form.save(['name'])
  expect(server.save).toHaveBeenLastCalledWith({ name: 'Pruffo' })
})

it('takes over what others changed, and asks whose text people want where both have changed it', async () => {
  const { record, server, form, comeBack } = mountForm()
  await form.load()
  record.name = 'Theirs'
  await comeBack()
  expect(form.values.name).toBe('Theirs')

  form.values.name = 'Mine'
  server.save.mockRejectedValueOnce(new Error('refused'))
  expect(await form.save()).toBe(false)
  await comeBack()
  expect(form.values.name).toBe('Mine')

  // This types while the request is under way. Only 'Mine' was sent, so the later text remains an
  // unsaved change.
  server.save.mockImplementationOnce(async () => void (form.values.name = 'Mine, too'))
  await form.save()
  expect([form.values.name, form.isEdited()]).toEqual(['Mine, too', true])

  form.values.hosts = 'a.example\nb.example\nmine.example'
  form.values.openForAll = true
  // Since a and b were loaded, others have dropped a and added theirs, and the form has added
  // mine: that merges to b, theirs, mine without a question. Only the name differs on both sides,
  // so people are asked once, and canceling takes 'Theirs again'.
  Object.assign(record, { name: 'Theirs again', hosts: ['b.example', 'theirs.example'], swPublickey: 'new' })
  vi.mocked(askYesNo).mockResolvedValueOnce({ canceled: true })
  await form.save()
  expect(askYesNo).toHaveBeenCalledTimes(1)
  expect(server.save).toHaveBeenLastCalledWith({ name: 'Theirs again', disableRegistration: false, hosts: ['b.example', 'theirs.example', 'mine.example'], swPublicKey: 'new' })
})

it('finds again in its tab what was typed, on top of what is saved by then, and no switch', async () => {
  const first = mountForm()
  await first.form.load()
  // `isKept` leaves out booleans, so only the name goes into the tab's draft and the switch comes
  // back as saved.
  Object.assign(first.form.values, { name: 'Mine', openForAll: true })
  first.wrapper.unmount()

  const { record, form } = mountForm()
  record.hosts = ['theirs.example']
  await form.load()
  expect({ ...form.values }).toEqual({ name: 'Mine', openForAll: false, hosts: 'theirs.example', key: 'k' })
  expect(form.draft.isShown).toBe(true)
  await form.draft.discard()
  expect([form.values.name, form.draft.isShown, hasUnsaved()]).toEqual(['Pruffo', false, false])
})

it('sends nothing of what was dropped before its turn came', async () => {
  const { server, form } = mountForm()
  await form.load()
  form.values.name = 'Mine'
  // Not awaited, so that the change is dropped while the save still waits for `server.load`. The
  // name then goes out as it's saved, and the save still counts as taken.
  const saving = form.save()
  form.draft.discard()
  expect(await saving).toBe(true)
  expect(server.save).toHaveBeenLastCalledWith(expect.objectContaining({ name: 'Pruffo' }))
})

function openForm<Form>(setup: () => Form): Form {
  let form!: Form
  mount(defineComponent(() => {
    form = setup()
    return () => h('form')
  }))
  return form
}

it('keeps what was typed when a preference is taken back', async () => {
  const saved = ref('rain')
  const { values, save, isEdited } = openForm(() => useForm({ words: {} }, {
    read: () => ({ words: saved.value }),
    // The source follows the new words for a moment, then goes back and answers `false`. That
    // brief match with the typed text must not end the change.
    async save({ words }: { words: string }) {
      saved.value = words
      await Promise.resolve()
      saved.value = 'rain'
      return false
    },
  }))
  values.words = 'rain\nsnow'
  expect(await save()).toBe(false)
  expect([values.words, isEdited()]).toEqual(['rain\nsnow', true])
})

it('shows what was taken in the form in which it\'s saved, until others save something else', async () => {
  const saved = ref('a.example')
  const style = ref('a {}')
  const hosts = { show: (list: string[]) => list.join('\n'), store: (text: string) => text.split('\n').filter(Boolean) }
  const { values, save, isEdited } = openForm(() => useForm({ hosts: { convert: hosts }, style: {} }, {
    read: () => ({ hosts: [saved.value], style: style.value }),
    save: async (changes: { hosts: string[], style: string }) => {
      saved.value = changes.hosts[0]!
      style.value = changes.style
    },
  }))
  // In the first round 'a.example' is stored over the same text, so `saved` doesn't change, yet
  // the blank lines must go from the field. The second round stores a new host.
  for (const [typed, shown] of [['a.example\n\n', 'a.example'], ['mine.example\n', 'mine.example']] as const) {
    values.hosts = typed
    expect(await save()).toBe(true)
    expect([values.hosts, isEdited()]).toEqual([shown, false])
  }
  values.style = 'a {}\n'
  expect(await save()).toBe(true)
  expect([style.value, isEdited()]).toEqual(['a {}\n', false])
  saved.value = 'theirs.example'
  expect(values.hosts).toBe('theirs.example')
  // An unedited field has to follow a value that it has shown before, too.
  saved.value = 'a.example'
  expect(values.hosts).toBe('a.example')
})
