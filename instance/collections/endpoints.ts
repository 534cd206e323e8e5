import type { Database, Person } from '../database'
import type { Handlers } from '../handlers'
import type { World } from '../world'
import type { CollectionEndpoints } from '@/core/api/endpoints/collections'
import type { UserList } from '@/core/api/records/collections'
import { fail } from '../errors'
import { newId } from '../ids'
import { notify, withdrawNotifications } from '../notifications/notifications'
import { userLite } from '../users/people'

export const collections: Handlers<CollectionEndpoints> = {
  'users/lists/list': (_params, { me, db }) => db.lists.filter(({ ownerId }) => ownerId === me.id).map(listFor),
  'users/lists/show': ({ listId }, { me, db }) => listFor(ownList(db, me, listId)),
  'users/lists/push': ({ listId, userId }, { me, ...world }) => {
    const list = ownList(world.db, me, listId)
    const person = world.db.people.get(userId) ?? fail('NO_SUCH_USER')
    if (list.userIds.includes(userId))
      fail('ALREADY_DONE')
    list.userIds.push(userId)
    for (const opened of world.stream.openChannels('userList')) {
      if (opened.params.listId === listId && opened.me?.id === me.id)
        opened.send('userAdded', userLite(world, person))
    }
  },

  'users/groups/owned': (_params, { me, db }) =>
    db.groups.filter(({ ownerId }) => ownerId === me.id).map(({ id, name }) => ({ id, name })),
  'users/groups/invite': ({ groupId, userId }, { me, ...world }) => {
    const { db } = world
    const group = db.groups.get(groupId)
    const person = db.people.get(userId) ?? fail('NO_SUCH_USER')
    if (group?.ownerId !== me.id)
      fail('ACCESS_DENIED')
    if (group.userIds.includes(userId) || db.groupInvitations.find(invited => invited.groupId === groupId && invited.userId === userId))
      fail('ALREADY_DONE')
    const { id } = db.groupInvitations.add({ id: newId(), groupId, userId })
    notify(world, person, { type: 'groupInvited', userId: me.id, invitation: { id, group: { name: group.name } } })
  },
  'users/groups/invitations/accept': ({ invitationId }, { me, ...world }) => {
    const { groupId } = takeInvitation(world, me, invitationId)
    world.db.groups.get(groupId)?.userIds.push(me.id)
  },
  'users/groups/invitations/reject': ({ invitationId }, { me, ...world }) => {
    takeInvitation(world, me, invitationId)
  },

  'antennas/list': (_params, { me, db }) =>
    db.antennas.filter(({ ownerId }) => ownerId === me.id).map(({ id, name }) => ({ id, name })),
  'antennas/show': ({ antennaId }, { me, db }) => {
    const { id, name } = ownAntenna(db, me, antennaId)
    return { id, name }
  },
  'antennas/mark-read': ({ antennaId }, { me, ...world }) => {
    ownAntenna(world.db, me, antennaId)
    world.stream.tell(me.id, 'main', 'readAllAntennas', undefined)
    return true
  },
}

function listFor({ id, name, userIds }: UserList): UserList {
  return { id, name, userIds }
}

function ownList(db: Database, me: Person, listId: string) {
  const list = db.lists.get(listId)
  return list?.ownerId === me.id ? list : fail('INVALID_PARAM', { param: 'listId' })
}

function ownAntenna(db: Database, me: Person, antennaId: string) {
  const antenna = db.antennas.get(antennaId)
  return antenna?.ownerId === me.id ? antenna : fail('INVALID_PARAM', { param: 'antennaId' })
}

function takeInvitation(world: World, me: Person, invitationId: string) {
  const { db } = world
  const invitation = db.groupInvitations.get(invitationId)
  if (invitation?.userId !== me.id)
    fail('NOT_DONE_YET')
  db.groupInvitations.delete(invitationId)
  withdrawNotifications(world, notification => notification.invitation?.id === invitationId)
  return invitation
}
