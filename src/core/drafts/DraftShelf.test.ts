/*
 * Runs several shelves in one process as if each were a window. They share local storage, session
 * storage and a stubbed lock manager, while each keeps its own record of what it has taken. A
 * draft passes from one to another through storage, once its holder has let go of the lock. Each
 * test starts with empty storage and no locks.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { DraftShelf } from './DraftShelf'

interface Text { text: string }

/** Each stands for a window: the locks are the browser's, the storage the device's. */
const newWindow = () => new DraftShelf<Text>('drafts')

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  const locked = new Set<string>()
  vi.stubGlobal('navigator', { locks: {
    request: async (name: string, _: unknown, use: (lock: object | null) => Promise<void> | void) => {
      if (locked.has(name))
        return use(null)
      locked.add(name)
      // The name stays locked until the callback's promise settles, which for a shelf is when
      // `letGo` is called.
      await use({})
      locked.delete(name)
    },
  } })
})

it('gives each window a draft of its own, and what one lets go of to the next', async () => {
  const [here, there] = [newWindow(), newWindow()]
  const first = await here.begin('new')
  here.write(first.key, { text: 'one' })
  expect(await there.take('new')).toBeUndefined()
  expect(await here.take('new')).toBeUndefined()
  const second = await there.begin('new')
  there.write(second.key, { text: 'two' })
  expect(await there.take('edit/1')).toBeUndefined()

  first.letGo()
  expect(await there.take('new')).toMatchObject({ key: first.key, content: { text: 'one' } })
  second.letGo()
  expect(await here.take('new')).toMatchObject({ key: second.key, content: { text: 'two' } })
  expect(await there.take('new')).toBeUndefined()
})

it('gives a window that is loaded anew what was written in it, and not what another has left since', async () => {
  const shelf = newWindow()
  const own = await shelf.begin('new')
  shelf.write(own.key, { text: 'here' })
  // This one's date is no older, but session storage still names `own.key`, so that ranks with a
  // leading 1 against 0 and comes first.
  shelf.leave('new', { text: 'elsewhere, later' })
  own.letGo()
  expect(await newWindow().take('new')).toMatchObject({ content: { text: 'here' } })
})

it('keeps what the device has no room for as long as the window, as it was written', async () => {
  const shelf = newWindow()
  const content = { text: 'long' }
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const setItem = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  expect(shelf.write('new', content)).toBe(false)
  content.text = 'changed'
  expect(await shelf.take('new')).toMatchObject({ content: { text: 'long' } })
  setItem.mockRestore()
  // Each write tries again everything that had no room, so storing `edit/1` also stores `new`, and
  // another window can read it.
  expect(shelf.write('edit/1', content)).toBe(true)
  expect(newWindow().read('new')).toEqual({ text: 'long' })
})

it('lets people write in a tab that has no room left', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(sessionStorage, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  const shelf = newWindow()
  const { key } = await shelf.open('new')
  // Only noting the window's own key failed, which `claim` catches; the draft itself goes to local
  // storage.
  expect(shelf.write(key, { text: 'still' })).toBe(true)
})
