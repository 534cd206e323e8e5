/*
 * Runs the list inside a kept-alive page against a fake server, whose `stored` records the tests
 * change behind the page's back. `mountList` waits for the first load, and `comeBack` hides and
 * shows the page, after which the list may follow the server.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent, h, KeepAlive, ref } from 'vue'
import { useEditedRecords } from './useEditedRecords'

interface News { title: string }

async function mountList() {
  const stored = [{ id: 'a', title: 'Tea' }]
  // `create` tells no id, so `b` can only be learnt from `list`; `update` succeeds but leaves
  // `stored` as it was.
  const server = {
    list: vi.fn(async () => structuredClone(stored)),
    create: vi.fn(async ({ title }: News): Promise<void> => void stored.unshift({ id: 'b', title })),
    update: vi.fn(async () => {}),
    remove: vi.fn(async () => {}),
  }
  let list!: ReturnType<typeof useEditedRecords<News>>
  const Page = defineComponent(() => {
    list = useEditedRecords<News>(server)
    return () => h('div')
  })
  const isShown = ref(true)
  mount(() => h(KeepAlive, () => isShown.value ? h(Page) : undefined))
  await flushPromises()
  const comeBack = async () => {
    isShown.value = false
    await flushPromises()
    isShown.value = true
    await flushPromises()
  }
  const titles = () => list.entries.value!.map(({ record }) => record.title)
  return { stored, server, list, comeBack, titles }
}

it('creates a record once, also when the server doesn\'t tell its id', async () => {
  const { list, server } = await mountList()
  list.add({ title: 'Cake' })
  const [entry] = list.entries.value!
  // The first save finds `b` as the one id it didn't know and puts it into the record, so the
  // second save updates.
  expect([await list.save(entry!), await list.save(entry!)]).toEqual([true, true])
  expect(server.create).toHaveBeenCalledTimes(1)
  expect(server.update).toHaveBeenCalledWith({ id: 'b', title: 'Cake' })
})

it('takes over what others changed, but never what is typed and not saved', async () => {
  const { list, stored, comeBack, titles } = await mountList()
  stored[0]!.title = 'Coffee'
  await comeBack()
  expect(titles()).toEqual(['Coffee'])

  list.entries.value![0]!.record.title = 'Mine'
  await comeBack()
  expect(titles()).toEqual(['Mine'])
  // Once saved, the record counts as unedited, and the server's `Coffee` replaces `Mine`.
  await list.save(list.entries.value![0]!)
  await comeBack()
  expect(titles()).toEqual(['Coffee'])

  // A null id counts as edited even with nothing typed, which keeps the list from being replaced.
  list.add({ title: '' })
  await comeBack()
  expect(titles()).toEqual(['', 'Coffee'])
})

it('puts a record back that the server keeps', async () => {
  const { list, server, titles } = await mountList()
  server.remove.mockRejectedValueOnce(new Error('refused'))
  await list.remove(list.entries.value![0]!)
  expect(titles()).toEqual(['Tea'])
})
