// @vitest-environment node
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startInstance } from '..'
import { apiClient } from '../../tests/apiClient'

let instance: Awaited<ReturnType<typeof startInstance>>
let amy: ReturnType<typeof apiClient>
/**
 * With these an antenna catches from everybody: the blank words in the lists count as no words at
 * all. Each case changes only what it is about.
 */
const settings = { name: 'Mine', src: 'all', userListId: null, userGroupId: null, users: [''], keywords: [['']], excludeKeywords: [['']], caseSensitive: false, withReplies: false, withFile: false, notify: false }

// All tests share this one instance, and the expected texts below depend on exactly these notes
// and their order.
beforeAll(async () => {
  instance = await startInstance()
  amy = apiClient(instance, instance.addUser({ username: 'amy' }).credential)
  instance.addUser({ username: 'ben' })
  instance.addUser({ username: 'cleo' })
  const { id } = instance.addNote({ by: 'ben', text: 'A Boat on the river' })
  instance.addNote({ by: 'ben', text: 'a boat, and tea', replyId: id })
  instance.addNote({ by: 'cleo', text: 'Tea by the river' })
  // It matches the word boat but isn't meant for amy, so no case may list it.
  instance.addNote({ by: 'ben', text: 'a secret boat', visibility: 'specified' })
})
afterAll(() => instance.close())

// Each row gives a name, the changed settings and the texts expected, oldest first.
it.each([
  ['everything without words', {}, ['A Boat on the river', 'Tea by the river']],
  ['one of several groups', { keywords: [['boat', '', 'river'], ['tea']] }, ['A Boat on the river', 'Tea by the river']],
  ['no replies unless wanted', { keywords: [['boat']], withReplies: true }, ['A Boat on the river', 'a boat, and tea']],
  ['letters as they are', { keywords: [['boat']], caseSensitive: true, withReplies: true }, ['a boat, and tea']],
  ['nothing that is left out', { excludeKeywords: [['river', 'boat']] }, ['Tea by the river']],
  ['only some people', { src: 'users', users: ['@cleo', 'nobody', 'ben@far.example'] }, ['Tea by the river']],
  ['only notes with files', { withFile: true }, []],
])('catches %s', async (_what, changes, caught) => {
  await amy.ask('antennas/create', { ...settings, ...changes })
  // Each case deletes its antenna at the end, so the first in the list is the one just made.
  const [{ id: antennaId }] = await amy.ask('antennas/list')
  const notes = await amy.ask('antennas/notes', { antennaId })
  // Notes come newest first; reversed, they stand in the order in which they were added.
  expect(notes.map((note: { text: string }) => note.text).reverse()).toEqual(caught)
  await amy.ask('antennas/delete', { antennaId })
})

it('tells that an antenna has caught something, until it is read', async () => {
  await amy.ask('antennas/create', { ...settings, keywords: [['otter']] })
  const [{ id: antennaId }] = await amy.ask('antennas/list')
  // Listening starts before the notes are added, or their events would be missed.
  const { events } = await amy.listen('main')
  // Her own note is among the two caught, but she isn't told of it: hence a single `unreadAntenna`
  // below.
  instance.addNote({ by: 'amy', text: 'my otter' })
  instance.addNote({ by: 'ben', text: 'an Otter' })
  expect(await amy.ask('i')).toMatchObject({ hasUnreadAntenna: true })
  expect(await amy.ask('antennas/list')).toMatchObject([{ keywords: [['otter']], src: 'all', hasUnreadNote: true }])
  // Asking for the notes also marks the antenna as read, which the next list and the last event
  // show.
  expect(await amy.ask('antennas/notes', { antennaId })).toHaveLength(2)
  expect(await amy.ask('antennas/list')).toMatchObject([{ hasUnreadNote: false }])
  expect(events.map(([type]) => type).filter(type => /antenna/i.test(type))).toEqual(['unreadAntenna', 'readAllAntennas'])
})
