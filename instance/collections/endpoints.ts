/*
 * Answers the requests on people's lists and groups. A list can be seen and changed by its owner
 * alone, while a group has members who can see it, leave it or be invited. What only an owner may
 * do goes through ownList or ownGroup, which hand out the stored record itself, so that assigning
 * to it is already saving it in the table. Invitations stand in a table of their own until they
 * are accepted, rejected or deleted with their group.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { StoredGroup } from './groups'
import type { CollectionEndpoints } from '@/core/api/endpoints/collections'
import type { UserList } from '@/core/api/records/collections'
import { member } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { notify, withdrawNotifications } from '../notifications/notifications'
import { page, wholeOr } from '../paging'
import { paged, requireName, shortText, text } from '../parameters'
import { Table } from '../table'
import { userLite } from '../users/people'
import { groupFor, membersOf } from './groups'

/**
 * The keys become the names of the tables in the database and in its dump. Records saved under an
 * earlier key are no longer loaded.
 */
export function tables() {
  return {
    lists: new Table<UserList & { ownerId: string }>(),
    groups: new Table<StoredGroup>(),
    groupInvitations: new Table<{ id: string, userId: string, groupId: string }>(),
  }
}

export function addSamples({ db }: World, { personNamed }: Samples) {
  const idOf = (username: string) => personNamed(username).id
  db.lists.add({ id: newId(), name: 'Pictures', ownerId: idOf('mira'), userIds: ['noor', 'ida'].map(idOf) })
  db.lists.add({ id: newId(), name: 'Across the river', ownerId: idOf('noor'), userIds: ['mira', 'theo', 'weatherbot'].map(idOf) })
  // The owner isn't among userIds, as StoredGroup wants it. groupFor adds noor in front, so this
  // group shows four members.
  db.groups.add({ id: newId(), name: 'Sunday walk', ownerId: idOf('noor'), userIds: ['mira', 'theo', 'ida'].map(idOf) })
}

export const endpoints: Answers<CollectionEndpoints> = {
  'users/lists/list': member(paged, (paging, { me, db }) =>
    page(db.lists, wholeOr(paging), ({ ownerId }) => ownerId === me.id).map(listFor)),
  'users/lists/show': member({ listId: text }, ({ listId }, { me, db }) => listFor(ownList(db, me, listId))),
  'users/lists/create': member({ name: shortText }, ({ name }, { me, db }) =>
    listFor(db.lists.add({ id: newId(), name: requireName(name), ownerId: me.id, userIds: [] }))),
  'users/lists/update': member({ listId: text, name: shortText }, ({ listId, name }, { me, db }) => {
    // The left side is evaluated first, so a list that isn't theirs is reported before a bad name.
    ownList(db, me, listId).name = requireName(name)
  }),
  'users/lists/delete': member({ listId: text }, ({ listId }, { me, db }) => {
    db.lists.delete(ownList(db, me, listId).id)
  }),
  'users/lists/delete-all': member({}, (_params, { me, db }) => {
    db.lists.deleteWhere(({ ownerId }) => ownerId === me.id)
  }),
  'users/lists/push': member({ listId: text, userId: text }, ({ listId, userId }, { me, ...world }) => {
    const list = ownList(world.db, me, listId)
    const person = world.db.people.get(userId) ?? fail('NO_SUCH_USER')
    if (list.userIds.includes(userId))
      fail('ALREADY_DONE')
    list.userIds.push(userId)
    tellOfMember(world, me, list, 'userAdded', person)
  }),
  'users/lists/pull': member({ listId: text, userId: text }, ({ listId, userId }, { me, ...world }) => {
    const list = ownList(world.db, me, listId)
    const person = world.db.people.get(userId) ?? fail('NO_SUCH_USER')
    if (!list.userIds.includes(userId))
      fail('NOT_DONE_YET')
    list.userIds = list.userIds.filter(id => id !== userId)
    tellOfMember(world, me, list, 'userRemoved', person)
  }),

  'users/groups/owned': member(paged, (paging, { me, db }) =>
    page(db.groups, wholeOr(paging), ({ ownerId }) => ownerId === me.id).map(groupFor)),
  'users/groups/joined': member(paged, (paging, { me, db }) =>
    page(db.groups, wholeOr(paging), ({ userIds }) => userIds.includes(me.id)).map(groupFor)),
  'users/groups/show': member({ groupId: text }, ({ groupId }, { me, db }) => {
    const group = db.groups.get(groupId) ?? fail('NO_SUCH_GROUP')
    // This asks membersOf and not userIds, or the owner would be locked out.
    return membersOf(group).includes(me.id) ? groupFor(group) : fail('ACCESS_DENIED')
  }),
  'users/groups/create': member({ name: shortText }, ({ name }, { me, db }) =>
    groupFor(db.groups.add({ id: newId(), name: requireName(name), ownerId: me.id, userIds: [] }))),
  'users/groups/update': member({ groupId: text, name: shortText }, ({ groupId, name }, { me, db }) => {
    ownGroup(db, me, groupId).name = requireName(name)
  }),
  'users/groups/delete': member({ groupId: text }, ({ groupId }, { me, ...world }) => {
    const { db } = world
    db.groups.delete(ownGroup(db, me, groupId).id)
    db.messages.deleteWhere(message => message.groupId === groupId)
    for (const { id } of db.groupInvitations.filter(invitation => invitation.groupId === groupId))
      withdrawInvitation(world, id)
  }),
  'users/groups/leave': member({ groupId: text }, ({ groupId }, { me, db }) => {
    const group = db.groups.get(groupId) ?? fail('NO_SUCH_GROUP')
    // Whoever owns it hands it over first.
    removeMember(group, me.id)
  }),
  'users/groups/pull': member({ groupId: text, userId: text }, ({ groupId, userId }, { me, db }) => {
    removeMember(ownGroup(db, me, groupId), userId)
  }),
  'users/groups/transfer': member({ groupId: text, userId: text }, ({ groupId, userId }, { me, db }) => {
    // With owner a and members [b, c], a transfer to b leaves [c], then [c, a], with b as owner.
    // Nobody is ever owner and member at once, which would count them twice. A transfer to oneself
    // fails in removeMember, before anything has changed.
    const group = ownGroup(db, me, groupId)
    removeMember(group, userId)
    group.userIds.push(me.id)
    group.ownerId = userId
  }),
  'users/groups/invite': member({ groupId: text, userId: text }, ({ groupId, userId }, { me, ...world }) => {
    const { db } = world
    const group = ownGroup(db, me, groupId)
    const person = db.people.get(userId) ?? fail('NO_SUCH_USER')
    // One invitation for each person and group, and none for members: accepting adds the person
    // without looking for duplicates, so it relies on this.
    if (membersOf(group).includes(userId) || db.groupInvitations.find(invited => invited.groupId === groupId && invited.userId === userId))
      fail('ALREADY_DONE')
    const { id } = db.groupInvitations.add({ id: newId(), groupId, userId })
    notify(world, person, { type: 'groupInvited', userId: me.id, invitation: { id, group: { name: group.name } } })
  }),
  'users/groups/invitations/accept': member({ invitationId: text }, ({ invitationId }, { me, ...world }) => {
    const { groupId } = takeInvitation(world, me, invitationId)
    // The invitation is used up by now. If the group doesn't exist any more, nothing is left to
    // join and the request still succeeds.
    world.db.groups.get(groupId)?.userIds.push(me.id)
  }),
  'users/groups/invitations/reject': member({ invitationId: text }, ({ invitationId }, { me, ...world }) => {
    takeInvitation(world, me, invitationId)
  }),
}

function listFor({ id, name, userIds }: UserList): UserList {
  return { id, name, userIds }
}

/**
 * A list of somebody else fails just like one that doesn't exist, so the answer doesn't tell that
 * it's there. ownGroup does tell the two apart.
 */
function ownList(db: Database, me: Person, listId: string) {
  const list = db.lists.get(listId)
  return list?.ownerId === me.id ? list : fail('NO_SUCH_LIST')
}

function ownGroup(db: Database, me: Person, groupId: string) {
  const group = db.groups.get(groupId) ?? fail('NO_SUCH_GROUP')
  return group.ownerId === me.id ? group : fail('ACCESS_DENIED')
}

/**
 * The owner isn't in userIds, so this refuses to remove them, whether they leave or pull
 * themselves. A group therefore keeps its owner until a transfer.
 */
function removeMember(group: StoredGroup, userId: string) {
  if (!group.userIds.includes(userId))
    fail('NOT_DONE_YET')
  group.userIds = group.userIds.filter(id => id !== userId)
}

/** Timelines of the list that are open follow its members. */
function tellOfMember(world: World, me: Person, { id }: UserList, event: 'userAdded' | 'userRemoved', person: Person) {
  // Both callers have been through ownList, so me is the list's owner. Streams opened by anybody
  // else, or without an account, are passed over.
  for (const opened of world.stream.openChannels('userList')) {
    if (opened.params.listId === id && opened.me?.id === me.id)
      opened.send(event, userLite(world, person))
  }
}

/**
 * A missing invitation has no userId, so it fails in the same way as one for somebody else. The
 * record is returned after its deletion because accepting still needs its groupId.
 */
function takeInvitation(world: World, me: Person, invitationId: string) {
  const invitation = world.db.groupInvitations.get(invitationId)
  if (invitation?.userId !== me.id)
    fail('NOT_DONE_YET')
  withdrawInvitation(world, invitationId)
  return invitation
}

/**
 * The notification carries the invitation's id. If it stayed behind, it would offer something that
 * takeInvitation can only refuse.
 */
function withdrawInvitation(world: World, invitationId: string) {
  world.db.groupInvitations.delete(invitationId)
  withdrawNotifications(world, notification => notification.invitation?.id === invitationId)
}
