// @vitest-environment node
import { expect, it } from 'vitest'
import { startInstance } from '..'
import { apiClient } from '../../tests/apiClient'

it('leaves a channel to its owner and admins, and keeps out who is banned', async () => {
  const instance = await startInstance()
  // Gives the new person's id together with a client that acts for them.
  const join = (username: string) => {
    const { user: { id }, credential } = instance.addUser({ username })
    return { id, ...apiClient(instance, credential) }
  }
  const [amy, ben, cleo] = [join('amy'), join('ben'), join('cleo')]
  const { id: channelId } = await amy.ask('channels/create', { name: 'Tea', description: null, bannerId: null })
  // Cleo has no part in the channel and can still see it. The owner isn't counted either, as she
  // neither follows nor has written.
  expect(await cleo.ask('channels/show', { channelId })).toMatchObject({ name: 'Tea', description: null, isArchived: false, usersCount: 0 })

  const changes = { channelId, name: 'Tea', description: null, bannerId: null }
  // Turns a refusal into its code, so that one expect can check either result.
  const outcome = (answer: Promise<unknown>) => answer.then(() => 'ok', ({ code }) => code)
  // A moderator may not change the settings. The admin role given next is added to this one and
  // doesn't replace it.
  await amy.ask('channels/user-role-add', { channelId, userId: ben.id, role: 'moderator' })
  expect(await outcome(ben.ask('channels/update', changes))).toBe('ACCESS_DENIED')
  await amy.ask('channels/user-role-add', { channelId, userId: ben.id, role: 'admin' })
  expect(await outcome(ben.ask('channels/update', changes))).toBe('ok')
  // Even an admin can't ban the owner.
  expect(await outcome(ben.ask('channels/ban-user', { channelId, userId: amy.id }))).toBe('ACCESS_DENIED')

  await cleo.ask('channels/follow', { channelId })
  await ben.ask('channels/ban-user', { channelId, userId: cleo.id })
  // The ban has ended the follow as well.
  expect(await cleo.ask('channels/followed')).toEqual([])
  expect(await outcome(cleo.ask('notes/create', { channelId, text: 'hi' }))).toBe('BANNED_FROM_CHANNEL')
  // Banning an admin takes the role away too, so ben can't manage the channel any longer.
  await amy.ask('channels/ban-user', { channelId, userId: ben.id })
  expect(await outcome(ben.ask('channels/un-archive', { channelId }))).toBe('ACCESS_DENIED')

  expect(await outcome(amy.ask('notes/create', { channelId, text: 'hi' }))).toBe('ok')
  await amy.ask('channels/archive', { channelId })
  // Archiving stops the owner from writing as well.
  expect(await outcome(amy.ask('notes/create', { channelId, text: 'hi' }))).toBe('CHANNEL_ARCHIVED')
  expect(await cleo.ask('channels/featured')).toEqual([])
  await instance.close()
})
