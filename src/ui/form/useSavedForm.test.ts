/*
 * Checks `useSavedForm` against a mocked server: conversion in both directions, and which values
 * survive a load, a refused save and a return to the page. `mountForm` puts the form on a
 * kept-alive page, and the tests change `record` to act as somebody else who saves.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent, h, KeepAlive, ref } from 'vue'
import { inverted, lines } from './conversions'
import { useSavedForm } from './useSavedForm'

function mountForm() {
  const record = { name: 'Pruffo', disableRegistration: true, hosts: ['a.example', 'b.example'], swPublickey: 'k' }
  const server = { load: vi.fn(async () => ({ ...record })), save: vi.fn(async (_: object): Promise<void> => {}) }
  let form!: ReturnType<typeof setup>
  const setup = () => useSavedForm({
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
  mount(() => h(KeepAlive, () => isShown.value ? h(Page) : undefined))
  // Leaves the page and shows it again. The second flush lets the load started by `onActivated`
  // finish before a test looks at the values.
  const comeBack = async () => {
    isShown.value = false
    await flushPromises()
    isShown.value = true
    await flushPromises()
  }
  return { record, server, form, comeBack }
}

it('shows the record as people edit it, and sends it as the server wants it', async () => {
  const { server, form } = mountForm()
  await form.load()
  expect({ ...form.values }).toEqual({ name: 'Pruffo', openForAll: false, hosts: 'a.example\nb.example', key: 'k' })
  form.values.openForAll = true
  form.values.hosts = ''
  expect(await form.save()).toBe(true)
  // An empty text is stored as one empty line, so the list holds one empty string.
  expect(server.save).toHaveBeenLastCalledWith({ name: 'Pruffo', disableRegistration: false, hosts: [''], swPublicKey: 'k' })
  await form.save(['name'])
  expect(server.save).toHaveBeenLastCalledWith({ name: 'Pruffo' })
})

it('takes over what others changed, but never what is typed and not saved', async () => {
  const { record, server, form, comeBack } = mountForm()
  await form.load()
  record.name = 'Theirs'
  await comeBack()
  expect(form.values.name).toBe('Theirs')

  form.values.name = 'Mine'
  server.save.mockRejectedValueOnce(new Error('refused'))
  expect(await form.save()).toBe(false)
  // With an edited field, `onActivated` returns before it asks the server.
  await comeBack()
  expect(form.values.name).toBe('Mine')

  // `save` compares each field with what it held when sent; 'Mine, too' is no longer 'Mine', so it
  // isn't overwritten.
  server.save.mockImplementationOnce(async () => void (form.values.name = 'Mine, too'))
  await form.save()
  expect(form.values.name).toBe('Mine, too')

  // An explicit load goes field by field: the edited name stays, while the untouched hosts are
  // taken over.
  record.hosts = ['c.example']
  await form.load()
  expect(form.values).toMatchObject({ name: 'Mine, too', hosts: 'c.example' })
})
