// @vitest-environment node
import { expect, it, vi } from 'vitest'
import { startInstance } from '..'
import { apiClient } from '../../tests/apiClient'

it('shows who is writing to those in the conversation, until they leave', async () => {
  const instance = await startInstance()
  const join = (username: string) => {
    const { user: { id }, credential } = instance.addUser({ username })
    return { id, ...apiClient(instance, credential) }
  }
  const [amy, ben, cleo] = [join('amy'), join('ben'), join('cleo')]
  const group = 'readers'
  instance.world.db.groups.add({ id: group, name: 'Readers', ownerId: amy.id, userIds: [ben.id] })

  const amyToBen = await amy.listen('messaging', { otherparty: ben.id })
  const amyToGroup = await amy.listen('messaging', { group })
  const benToAmy = await ben.listen('messaging', { otherparty: amy.id })
  const benToGroup = await ben.listen('messaging', { group })
  // These must stay silent while Amy writes to Ben: Cleo with Amy, Cleo at a group that isn't
  // hers, and Ben's window of the group.
  const others = [await cleo.listen('messaging', { otherparty: amy.id }), await cleo.listen('messaging', { group }), benToGroup]

  const heard = ({ events }: typeof benToAmy) => events.map(([, people]) => people.map((person: { username: string }) => person.username))
  const say = ({ send }: typeof benToAmy, type: unknown, body?: unknown) => send('ch', { id: '1', type, body })
  // 'toString' exists on every plain object, so it shows that inherited names are not taken for
  // messages of the channel.
  for (const nonsense of ['toString', 'nothing', null])
    say(amyToBen, nonsense)
  say(amyToBen, 'typing', { partner: ben.id })
  await vi.waitFor(() => expect(heard(benToAmy)).toEqual([['amy']]))
  // Leaving sends the empty list. waitFor gives up after a second by default, well before the five
  // seconds of typing run out, so the time limit can't be what cleared it.
  amyToBen.send('disconnect', { id: '1' })
  await vi.waitFor(() => expect(heard(benToAmy)).toEqual([['amy'], []]))
  expect(others.map(heard)).toEqual([[], [], []])

  // Cleo isn't a member, so Amy must hear of Ben alone.
  say(others[1]!, 'typing', { group })
  say(benToGroup, 'typing', { group })
  await vi.waitFor(() => expect(heard(amyToGroup)).toEqual([['ben']]))
  // A connection dropped by the server has to end the typing just as a disconnect does.
  instance.world.stream.drop(ben.id)
  await vi.waitFor(() => expect(heard(amyToGroup)).toEqual([['ben'], []]))
  await instance.close()
})
