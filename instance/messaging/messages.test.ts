// @vitest-environment node
import type { Instance } from '..'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startInstance } from '..'
import { apiClient } from '../../tests/apiClient'

let instance: Instance
let people: Record<'amy' | 'ben' | 'eve', ReturnType<typeof join>>

/**
 * Needs a running instance, so it is called from beforeEach after the start. Each person gets a
 * client with a credential of their own, and their id beside it.
 */
function join(username: string) {
  const { user: { id }, credential } = instance.addUser({ username })
  return { id, ...apiClient(instance, credential) }
}

beforeEach(async () => {
  instance = await startInstance()
  people = { amy: join('amy'), ben: join('ben'), eve: join('eve') }
})
// The crashes are looked at after closing, so a test also fails when something broke inside the
// instance without reaching an answer.
afterEach(async () => {
  await instance.close()
  expect(instance.crashes).toEqual([])
})

const names = (events: [string, unknown][]) => events.map(([name]) => name)

it('tells both sides of a message, that it was read, and of a reaction that is given and taken back', async () => {
  const { amy, ben, eve } = people
  // The windows open before the first message, because events go only to windows that are open at
  // the time. Their order, Amy, Ben, Eve, is that of the lists expected at the end.
  const listening = [await amy.listen('messaging', { otherparty: ben.id }), await ben.listen('messaging', { otherparty: amy.id }), await eve.listen('messaging', { otherparty: amy.id })]
  const { id } = await amy.ask('messaging/messages/create', { userId: ben.id, text: 'hello' })
  await ben.ask('messaging/messages/read', { messageId: id })
  const react = () => ben.ask('messaging/messages/reactions/toggle-reaction', { messageId: id, reaction: '🎉' })
  expect(await react()).toEqual({ reactionCounts: { '🎉': 1 }, userReacted: true })
  // The same request again takes the reaction back, and the count is told as 0 instead of being
  // left out.
  expect(await react()).toEqual({ reactionCounts: { '🎉': 0 }, userReacted: false })
  await amy.ask('messaging/messages/delete', { messageId: id })
  // Amy alone hears 'read', since the reader's own windows are passed over. Eve has Amy's
  // conversation open, but it is her own with Amy, so she hears nothing.
  await vi.waitFor(() => expect(listening.map(({ events }) => names(events))).toEqual([
    ['message', 'read', 'reaction', 'reactionRemoved', 'deleted'],
    ['message', 'reaction', 'reactionRemoved', 'deleted'],
    [],
  ]))
})

it('says what is unread until it was listed, in a group too', async () => {
  const { amy, ben, eve } = people
  // Put straight into the database. The owner counts as a member beside userIds, which makes the
  // memberCount of 2 below; Eve is left out.
  const group = instance.world.db.groups.add({ id: 'g', name: 'G', ownerId: amy.id, userIds: [ben.id] }).id
  // Ben has no messaging window open, so he is told of unread messages at once and not after the
  // reading time.
  const { events } = await ben.listen('main')
  await amy.ask('messaging/messages/create', { userId: ben.id, text: 'one' })
  await amy.ask('messaging/messages/create', { groupId: group, text: 'two' })
  // Looking at the history marks nothing as read: `reads` still holds only Amy, who wrote the
  // message.
  expect(await ben.ask('messaging/history', { group: true })).toMatchObject([{ text: 'two', reads: [amy.id], group: { memberCount: 2 } }])
  await ben.ask('messaging/messages', { userId: amy.id })
  // The message in the group is still unread, so listing the conversation with Amy isn't enough.
  expect(await ben.ask('i')).toMatchObject({ hasUnreadMessagingMessage: true })
  await ben.ask('messaging/messages', { groupId: group })
  expect(await ben.ask('i')).toMatchObject({ hasUnreadMessagingMessage: false })
  // Two messages give two notices, but readAllMessagingMessages comes once, after the second
  // listing, when nothing is left.
  await vi.waitFor(() => expect(names(events)).toEqual(['unreadMessagingMessage', 'unreadMessagingMessage', 'readAllMessagingMessages']))
  expect(await eve.ask('messaging/history', { group: true })).toEqual([])
})

it('lets nobody into the conversations of others', async () => {
  const { amy, ben, eve } = people
  const groupId = instance.world.db.groups.add({ id: 'g', name: 'G', ownerId: amy.id, userIds: [ben.id] }).id
  const secret = await amy.ask('messaging/messages/create', { userId: ben.id, text: 'secret' })
  // Eve is in neither conversation. Writing to Amy is allowed in itself; the third attempt fails
  // because it replies to a message from outside their conversation.
  const attempts: [string, object][] = [
    ['messaging/messages', { groupId }],
    ['messaging/messages/create', { groupId, text: 'hi' }],
    ['messaging/messages/create', { userId: amy.id, text: 'hi', replyId: secret.id }],
    ['messaging/messages/read', { messageId: secret.id }],
    ['messaging/messages/delete', { messageId: secret.id }],
    ['messaging/messages/reactions/toggle-reaction', { messageId: secret.id, reaction: '🎉' }],
    ['users/groups/show', { groupId }],
  ]
  // The endpoint is passed as the message of the expectation, so a failure names the attempt that
  // got through.
  for (const [endpoint, params] of attempts)
    await expect(eve.ask(endpoint, params), endpoint).rejects.toHaveProperty('code')
  // Ben may read the message, so he gets ACCESS_DENIED where somebody outside would get
  // NO_SUCH_MESSAGE.
  await expect(ben.ask('messaging/messages/delete', { messageId: secret.id })).rejects.toMatchObject({ code: 'ACCESS_DENIED' })
  // Eve may list her own conversation with Amy. That it is empty also shows that the refused reply
  // was not stored.
  expect(await eve.ask('messaging/messages', { userId: amy.id })).toEqual([])
})
