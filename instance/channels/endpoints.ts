/*
 * Answers the requests about channels: finding, following, setting up, archiving and handing out
 * roles. Each handler looks up the channel, checks what `me` may do with it, changes the tables,
 * and where a channel is to be shown passes it through channelFor. Whatever needs the owner or an
 * admin goes through managedChannel first, so a stranger is refused before anything changes. A ban
 * is a role like the others in the table, but has endpoints of its own because it also ends the
 * follow and the other roles.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { StoredChannel } from './channels'
import type { ChannelEndpoints } from '@/core/api/endpoints/channels'
import { at } from '../clock'
import { ownFile } from '../drive/drive'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { createNote } from '../notes/notes'
import { page, rankedPage } from '../paging'
import { oneOf, optional, orNull, paged, requireName, shortText, text } from '../parameters'
import { userLite } from '../users/people'
import { channelFor, isFollowingChannel, notesOfChannel, peopleWithRole, requireChannel } from './channels'
import { sampleChannels } from './sampleChannels'

export { tables } from './channels'

export function addSamples(world: World, { personNamed, ago, addPicture }: Samples) {
  const { db } = world
  for (const { by, banner, followers, notes, pinned, isArchived = false, ...channel } of sampleChannels) {
    const owner = personNamed(by)
    // Starts open and without pins, whatever the sample says. Its notes have yet to be written,
    // and an archived channel takes none.
    const { id } = db.channels.add({ ...channel, id: newId(), ownerId: owner.id, bannerId: banner ? addPicture(owner, banner) : null, isArchived: false, pinnedNoteIds: [] })
    followers.forEach(username => db.channelFollows.add({ id: newId(), channelId: id, userId: personNamed(username).id }))
    // The written notes stay in the order of the sample, which is what `pinned` counts by.
    const written = notes.map(({ by, hoursAgo, text }) =>
      at(ago(hoursAgo), () => createNote(world, personNamed(by), { text, channelId: id, localOnly: true })))
    // Compared with undefined because 0 is a real choice, the first note. Archiving comes last,
    // once the notes are in.
    Object.assign(db.channels.get(id)!, { isArchived, pinnedNoteIds: pinned === undefined ? [] : [written[pinned]!.id] })
  }
}

const ofChannel = { channelId: text }
const ofMember = { ...ofChannel, userId: text }
/**
 * 'banned' is left out on purpose of the roles one can ask for here: a ban has to pass through
 * 'channels/ban-user', which spares the owner and clears what the person had.
 */
const ofRole = { ...ofMember, role: oneOf(['admin', 'moderator']) }
/**
 * Shared by create and update. The form lets a null name through, and readSettings then hands it
 * to requireName.
 */
const settings = { name: orNull(shortText), description: orNull(text), bannerId: orNull(text) }

export const endpoints: Answers<ChannelEndpoints> = {
  'channels/show': visitor(ofChannel, ({ channelId }, { me, ...world }) => channelFor(world, requireChannel(world.db, channelId), me)),

  // Where something was written last comes first.
  'channels/featured': visitor(paged, (paging, { me, ...world }) => {
    const { db } = world
    // The id of each channel's last undeleted note, gathered once so that sorting needn't search
    // the notes for every comparison. The ids are compared as text, greatest first, so the order
    // follows time only as long as later ids are greater.
    const newest = new Map([...db.channels].map(({ id }) => [id, notesOfChannel(db, id).at(-1)?.id ?? '']))
    const ranked = db.channels.filter(({ isArchived }) => !isArchived).sort((a, b) => newest.get(b.id)! < newest.get(a.id)! ? -1 : 1)
    return rankedPage(ranked, paging).map(channel => channelFor(world, channel, me))
  }),
  'channels/followed': member(paged, (paging, { me, ...world }) =>
    page(world.db.channels, paging, ({ id }) => isFollowingChannel(world.db, id, me)).map(channel => channelFor(world, channel, me))),
  'channels/owned': member(paged, (paging, { me, ...world }) =>
    page(world.db.channels, paging, ({ ownerId }) => ownerId === me.id).map(channel => channelFor(world, channel, me))),
  'channels/search': visitor({ ...paged, query: text, type: optional(oneOf(['nameAndDescription', 'nameOnly'])) }, ({ query, type, ...paging }, { me, ...world }) => {
    // Upper and lower case count as the same. A missing description, or one left out by
    // 'nameOnly', is null and can't match.
    const wanted = query.trim().toLowerCase()
    return page(world.db.channels, paging, ({ name, description, isArchived }) =>
      !isArchived && [name, type === 'nameOnly' ? null : description].some(part => part?.toLowerCase().includes(wanted)))
      .map(channel => channelFor(world, channel, me))
  }),

  'channels/follow': member(ofChannel, ({ channelId }, { me, db }) => {
    const { id } = requireChannel(db, channelId)
    // Without this, somebody banned could simply follow again after the ban had removed them.
    if (peopleWithRole({ db }, id, 'banned').includes(me))
      fail('BANNED_FROM_CHANNEL')
    // Following twice is no error and adds no second row.
    if (!isFollowingChannel(db, id, me))
      db.channelFollows.add({ id: newId(), channelId: id, userId: me.id })
  }),
  'channels/unfollow': member(ofChannel, ({ channelId }, { me, db }) => unfollow(db, channelId, me.id)),

  'channels/create': member(settings, (given, { me, ...world }) =>
    channelFor(world, world.db.channels.add({ id: newId(), ownerId: me.id, isArchived: false, pinnedNoteIds: [], ...readSettings(world.db, me, given) }), me)),
  'channels/update': member({ ...ofChannel, ...settings }, ({ channelId, ...given }, { me, db }) => {
    // The right to manage is checked first, and readSettings runs before Object.assign, so a
    // refusal at either step leaves the channel as it was.
    const channel = managedChannel(db, channelId, me)
    Object.assign(channel, readSettings(db, me, given, channel))
  }),
  'channels/archive': member(ofChannel, ({ channelId }, { me, db }) => void (managedChannel(db, channelId, me).isArchived = true)),
  'channels/un-archive': member(ofChannel, ({ channelId }, { me, db }) => void (managedChannel(db, channelId, me).isArchived = false)),

  'channels/admin-list': memberList('admin'),
  'channels/mod-list': memberList('moderator'),
  'channels/ban-list': memberList('banned'),
  'channels/user-role-add': member(ofRole, ({ channelId, userId, role }, { me, db }) => giveRole(db, managedChannel(db, channelId, me), userId, role)),
  'channels/user-role-remove': member(ofRole, ({ channelId, userId, role }, { me, db }) => takeRole(db, managedChannel(db, channelId, me), userId, role)),
  'channels/ban-user': member(ofMember, ({ channelId, userId }, { me, db }) => {
    const channel = managedChannel(db, channelId, me)
    // Admins may ban, so the owner needs this guard or could be shut out of their own channel.
    if (userId === channel.ownerId)
      fail('ACCESS_DENIED')
    // Comes before the two removals because it refuses an unknown person or one already banned,
    // and then nothing else has been touched.
    giveRole(db, channel, userId, 'banned')
    // Takes away admin and moderator alike but spares the ban just added. Without it a banned
    // admin would still pass managedChannel.
    db.channelRoles.deleteWhere(given => given.channelId === channelId && given.userId === userId && given.role !== 'banned')
    unfollow(db, channelId, userId)
  }),
  'channels/unban-user': member(ofMember, ({ channelId, userId }, { me, db }) => takeRole(db, managedChannel(db, channelId, me), userId, 'banned')),
}

type Role = Parameters<typeof peopleWithRole>[2]

/**
 * Makes the handler for one role. These lists are for the owner and admins only: managedChannel
 * refuses everybody else, moderators included.
 */
function memberList(role: Role) {
  return member<{ channelId: string }, ReturnType<typeof userLite>[]>(ofChannel, ({ channelId }, { me, ...world }) =>
    peopleWithRole(world, managedChannel(world.db, channelId, me).id, role).map(person => userLite(world, person)))
}

/**
 * Checks the settings and gives them ready to store. A new banner must pass ownFile for `me`,
 * while the one already in `before` is let through, so an admin can rename a channel whose banner
 * the owner supplied. On creation there is no `before`, and any banner is checked.
 */
function readSettings(db: Database, me: Person, { name, description, bannerId }: Pick<ChannelEndpoints['channels/create']['params'], 'name' | 'description' | 'bannerId'>, before?: StoredChannel) {
  // The banner may come from the drive of somebody else who looks after the channel.
  if (bannerId && bannerId !== before?.bannerId)
    ownFile(db, me, bannerId)
  return { name: requireName(name), description, bannerId }
}

/** The owner and the admins look after a channel. */
function managedChannel(db: Database, channelId: string, me: Person): StoredChannel {
  const channel = requireChannel(db, channelId)
  // Admins are found by comparing objects, so `me` must be the person as stored. Moderators don't
  // count.
  return channel.ownerId === me.id || peopleWithRole({ db }, channelId, 'admin').includes(me) ? channel : fail('ACCESS_DENIED')
}

/**
 * Refuses a banned person any other role until the ban is lifted, and refuses a role already held.
 * Different roles may pile up: a moderator made admin has two rows, and a moderator made moderator
 * again gets ALREADY_DONE.
 */
function giveRole(db: Database, { id: channelId }: StoredChannel, userId: string, role: Role) {
  const person = db.people.get(userId) ?? fail('NO_SUCH_USER')
  const isBanned = role !== 'banned' && peopleWithRole({ db }, channelId, 'banned').includes(person)
  if (isBanned || peopleWithRole({ db }, channelId, role).includes(person))
    fail(isBanned ? 'ACCESS_DENIED' : 'ALREADY_DONE')
  db.channelRoles.add({ id: newId(), channelId, userId, role })
}

/**
 * Refuses with NOT_DONE_YET when no row was removed, so taking a role from somebody who lacks it
 * is an error.
 */
function takeRole(db: Database, channel: StoredChannel, userId: string, role: Role) {
  if (!db.channelRoles.deleteWhere(given => given.channelId === channel.id && given.userId === userId && given.role === role))
    fail('NOT_DONE_YET')
}

/**
 * Does nothing for somebody who doesn't follow, which lets a ban call it without asking first.
 */
function unfollow(db: Database, channelId: string, userId: string) {
  db.channelFollows.deleteWhere(follow => follow.channelId === channelId && follow.userId === userId)
}
