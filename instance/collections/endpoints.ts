import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { StoredGroup } from './groups'
import type { CollectionEndpoints } from '@/core/api/endpoints/collections'
import type { Antenna, UserList } from '@/core/api/records/collections'
import { member } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { notify, withdrawNotifications } from '../notifications/notifications'
import { text } from '../parameters'
import { Table } from '../table'
import { userLite } from '../users/people'
import { groupFor, membersOf } from './groups'

export function tables() {
  return {
    lists: new Table<UserList & { ownerId: string }>(),
    groups: new Table<StoredGroup>(),
    groupInvitations: new Table<{ id: string, userId: string, groupId: string }>(),
    antennas: new Table<Antenna & { ownerId: string, keywords: string[] }>(),
  }
}

export function addSamples({ db }: World, { personNamed }: Samples) {
  const idOf = (username: string) => personNamed(username).id
  db.lists.add({ id: newId(), name: 'Pictures', ownerId: idOf('mira'), userIds: ['noor', 'ida'].map(idOf) })
  db.lists.add({ id: newId(), name: 'Across the river', ownerId: idOf('noor'), userIds: ['mira', 'theo', 'weatherbot'].map(idOf) })
  db.groups.add({ id: newId(), name: 'Sunday walk', ownerId: idOf('noor'), userIds: ['mira', 'theo', 'ida'].map(idOf) })
  for (const owner of ['mira', 'noor'])
    db.antennas.add({ id: newId(), name: 'Otters', ownerId: idOf(owner), keywords: ['otter'] })
}

export const endpoints: Answers<CollectionEndpoints> = {
  'users/lists/list': member({}, (_params, { me, db }) => db.lists.filter(({ ownerId }) => ownerId === me.id).map(listFor)),
  'users/lists/show': member({ listId: text }, ({ listId }, { me, db }) => listFor(ownList(db, me, listId))),
  'users/lists/push': member({ listId: text, userId: text }, ({ listId, userId }, { me, ...world }) => {
    const list = ownList(world.db, me, listId)
    const person = world.db.people.get(userId) ?? fail('NO_SUCH_USER')
    if (list.userIds.includes(userId))
      fail('ALREADY_DONE')
    list.userIds.push(userId)
    for (const opened of world.stream.openChannels('userList')) {
      if (opened.params.listId === listId && opened.me?.id === me.id)
        opened.send('userAdded', userLite(world, person))
    }
  }),

  'users/groups/owned': member({}, (_params, { me, db }) =>
    db.groups.filter(({ ownerId }) => ownerId === me.id).map(groupFor)),
  'users/groups/joined': member({}, (_params, { me, db }) =>
    db.groups.filter(({ userIds }) => userIds.includes(me.id)).map(groupFor)),
  'users/groups/show': member({ groupId: text }, ({ groupId }, { me, db }) => {
    const group = db.groups.get(groupId) ?? fail('NO_SUCH_GROUP')
    return membersOf(group).includes(me.id) ? groupFor(group) : fail('ACCESS_DENIED')
  }),
  'users/groups/invite': member({ groupId: text, userId: text }, ({ groupId, userId }, { me, ...world }) => {
    const { db } = world
    const group = db.groups.get(groupId)
    const person = db.people.get(userId) ?? fail('NO_SUCH_USER')
    if (group?.ownerId !== me.id)
      fail('ACCESS_DENIED')
    if (group.userIds.includes(userId) || db.groupInvitations.find(invited => invited.groupId === groupId && invited.userId === userId))
      fail('ALREADY_DONE')
    const { id } = db.groupInvitations.add({ id: newId(), groupId, userId })
    notify(world, person, { type: 'groupInvited', userId: me.id, invitation: { id, group: { name: group.name } } })
  }),
  'users/groups/invitations/accept': member({ invitationId: text }, ({ invitationId }, { me, ...world }) => {
    const { groupId } = takeInvitation(world, me, invitationId)
    world.db.groups.get(groupId)?.userIds.push(me.id)
  }),
  'users/groups/invitations/reject': member({ invitationId: text }, ({ invitationId }, { me, ...world }) => {
    takeInvitation(world, me, invitationId)
  }),

  'antennas/list': member({}, (_params, { me, db }) =>
    db.antennas.filter(({ ownerId }) => ownerId === me.id).map(({ id, name }) => ({ id, name }))),
  'antennas/show': member({ antennaId: text }, ({ antennaId }, { me, db }) => {
    const { id, name } = ownAntenna(db, me, antennaId)
    return { id, name }
  }),
  'antennas/mark-read': member({ antennaId: text }, ({ antennaId }, { me, ...world }) => {
    ownAntenna(world.db, me, antennaId)
    world.stream.tell(me.id, 'main', 'readAllAntennas', undefined)
    return true
  }),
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
