// @vitest-environment node
import { expect, it } from 'vitest'
import { startInstance } from '..'

it('reads every file that it writes, and no other', async () => {
  const instance = await startInstance()
  const [bob, eve] = ['bob', 'eve'].map(username => instance.addUser({ username }).user)
  const { user: amy } = instance.addUser({ username: 'amy' })
  const { lists, mutes, blocks } = instance.world.db
  // The comma in the name is there on purpose: the import has to split each line at its last
  // comma, or this list would come back as "Friends".
  lists.add({ id: 'list', name: 'Friends, old', ownerId: amy.id, userIds: [bob!.id] })
  await instance.act('amy', 'mute/create', { userId: bob!.id })
  await instance.act('amy', 'blocking/create', { userId: eve!.id })

  for (const endpoint of ['i/export-user-lists', 'i/export-mute', 'i/export-blocking', 'i/export-notes'] as const)
    await instance.act('amy', endpoint, {})
  const files = await instance.act('amy', 'drive/files', {})
  const fileId = (name: string) => ({ fileId: files.find(file => file.name === name)!.id })
  // With the old rows gone, whatever the expectations find below must have come from the imports.
  for (const table of [lists, mutes, blocks])
    table.deleteWhere(() => true)

  await instance.act('amy', 'i/import-user-lists', fileId('lists.csv'))
  await instance.act('amy', 'i/import-muting', fileId('muting.csv'))
  await instance.act('amy', 'i/import-blocking', fileId('blocking.csv'))
  // Amy has written no notes, so this file holds just "[]". That names nobody, so the import must
  // neither fail nor block a further person, which the exact list of ids below confirms.
  await instance.act('amy', 'i/import-blocking', fileId('notes.json'))
  expect([...lists]).toMatchObject([{ name: 'Friends, old', userIds: [bob!.id] }])
  expect([...mutes, ...blocks].map(({ toId }) => toId)).toEqual([bob!.id, eve!.id])
  await instance.close()
})
