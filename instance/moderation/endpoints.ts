/*
 * Lets the staff look at people, reports and files and act on them. A handler looks the person up,
 * checks the rank of whoever asks where that matters, changes the stored record in place and, for
 * a change of role or standing, tells the person's stream. What the staff notes about somebody is
 * kept apart from the person, in one row under the same id. Reports hold only ids and are joined
 * with people when they are read.
 */
import type { Answers } from '../endpoint'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { ModerationEndpoints } from '@/core/api/endpoints/moderation'
import type { AbuseReport } from '@/core/api/records/moderation'
import { hashOfPassword, randomText } from '../account/credentials'
import { now } from '../clock'
import { fileFor } from '../drive/fileView'
import { administrator, moderator, visitor } from '../endpoint'
import { fail } from '../errors'
import { timeOfId } from '../ids'
import { requireFreeName } from '../joining/endpoints'
import { page } from '../paging'
import { oneOf, optional, orNull, paged, text, wholeFrom, yesOrNo } from '../parameters'
import { Table } from '../table'
import { createPerson, userLite } from '../users/people'
import { userDetailed } from '../users/profiles'
import { addressOf } from '../world'
import { isFrom, listUsers, userOrders } from './listUsers'

/**
 * People are kept as ids and the verdict as isResolved; reportFor turns these into the full
 * records and the resolved field of an AbuseReport.
 */
interface StoredReport extends Pick<AbuseReport, 'id' | 'comment' | 'forwarded'> {
  userId: string
  targetId: string
  isResolved: boolean
  assigneeId?: string
}

export function tables() {
  return {
    abuseReports: new Table<StoredReport>(),
    /** what the staff writes and decides about somebody, by their id */
    moderationNotes: new Table<{ id: string, text: string, overrideMb: number | null, isStaff: boolean }>(),
  }
}

const origins = oneOf(['combined', 'local', 'remote'])

/** Only an administrator decides about another one. */
function personFor(me: Person, world: World, userId: string): Person {
  // An unknown id fails with NO_SUCH_USER before the rank is compared. A moderator may act on
  // another moderator, but gets ACCESS_DENIED for an administrator.
  const person = somebody(world, userId)
  return person.isAdmin && !me.isAdmin ? fail('ACCESS_DENIED') : person
}

/**
 * Makes an endpoint out of one change to a person. The check runs first and the message last, so a
 * change that fails sends nothing. The message has an empty body: it says that something changed,
 * but not what.
 */
function role(who: typeof moderator, change: (person: Person, world: World) => void) {
  return who<{ userId: string }, void>({ userId: text }, ({ userId }, { me, ...world }) => {
    const person = personFor(me, world, userId)
    change(person, world)
    world.stream.tell(person.id, 'main', 'meUpdated', {})
  })
}

export const endpoints: Answers<ModerationEndpoints> = {
  'admin/abuse-user-reports': moderator({ ...paged, state: optional(oneOf(['all', 'unresolved', 'resolved'])), reporterOrigin: optional(origins), targetUserOrigin: optional(origins) }, ({ state = 'all', reporterOrigin, targetUserOrigin, ...paging }, { me, ...world }) => {
    // Both people of a report must still be in the table. Deleting an account only sets flags on
    // the record, which keeps this lookup working.
    const hostOf = (userId: string) => world.db.people.get(userId)!.host
    // With state 'unresolved' the comparison is false === isResolved, so open reports pass;
    // 'resolved' lets the closed ones through.
    return page(world.db.abuseReports, paging, report =>
      (state === 'all' || (state === 'resolved') === report.isResolved) && isFrom(reporterOrigin, hostOf(report.userId)) && isFrom(targetUserOrigin, hostOf(report.targetId)))
      .map(report => reportFor(world, me, report))
  }),
  'admin/resolve-abuse-user-report': moderator({ reportId: text, forward: yesOrNo }, ({ reportId, forward }, { me, db }) => {
    const report = db.abuseReports.get(reportId) ?? fail('INVALID_PARAM', { param: 'reportId' })
    // Only a target from another host can be forwarded: for one whose host is null, forwarded is
    // stored as false whatever was asked.
    Object.assign(report, { isResolved: true, assigneeId: me.id, forwarded: forward && db.people.get(report.targetId)?.host !== null })
  }),

  'admin/show-users': moderator({
    ...paged,
    sort: optional(oneOf(userOrders)),
    state: optional(text),
    origin: optional(text),
    username: optional(text),
    hostname: optional(text),
    isStaff: optional(yesOrNo),
    isVerified: optional(yesOrNo),
    isModerator: optional(yesOrNo),
    isTranslator: optional(yesOrNo),
    isSilenced: optional(yesOrNo),
    isSuspended: optional(yesOrNo),
  }, (wanted, { me, ...world }) => listUsers(world, me, wanted)),
  'admin/show-user': moderator({ userId: text }, ({ userId }, { me, ...world }) => {
    const { isModerator, isSilenced, isSuspended, isVerified, isTranslator, isDeleted, lastActiveAt, email } = somebody(world, userId)
    const note = world.db.moderationNotes.get(userId)
    // Somebody without a row counts as not staff, with a null note. The email goes to
    // administrators only; a moderator gets null.
    return { isModerator, isSilenced, isSuspended, isVerified, isTranslator, isDeleted, isStaff: note?.isStaff ?? false, moderationNote: note?.text ?? null, lastActiveDate: lastActiveAt, email: me.isAdmin ? email : null }
  }),
  'admin/get-user-ips': administrator({ userId: text }, ({ userId }, { db }) =>
    [...new Map(db.signins.filter(signin => signin.userId === userId && signin.success).map(({ ip, createdAt }) => [ip, { ip, createdAt }])).values()]),
  'admin/accounts/create': moderator({ username: text, password: text }, ({ username, password }, { me, ...world }) => {
    requireFreeName(world, username)
    createPerson(world, { username, password })
  }),
  'admin/reset-password': moderator({ userId: text }, ({ userId }, { me, ...world }) => {
    const person = personFor(me, world, userId)
    const password = randomText(8)
    // Only the hash is kept, so this reply is the one place where the new password can be read.
    person.secrets.passwordHash = hashOfPassword(password)
    return { password }
  }),
  'admin/delete-account': administrator({ userId: text }, ({ userId }, { me, ...world }) => {
    const person = somebody(world, userId)
    if (person.isAdmin)
      fail('ACCESS_DENIED')
    // The record stays in the table, since reports and files still refer to its id; the flags mark
    // it as gone.
    person.isDeleted = true
    person.isSuspended = true
    world.stream.drop(userId)
  }),
  'admin/update-user-note': moderator({ userId: text, text }, ({ userId, text }, { me, ...world }) => changeNote(world, personFor(me, world, userId).id, { text })),
  'admin/drive-capacity-override': moderator({ userId: text, overrideMb: orNull(wholeFrom(0, 1_000_000_000)) }, ({ userId, overrideMb }, { me, ...world }) => changeNote(world, personFor(me, world, userId).id, { overrideMb })),
  'federation/update-remote-user': moderator({ userId: text }, ({ userId }, world) => {
    const person = somebody(world, userId)
    if (person.host === null)
      fail('INVALID_PARAM', { param: 'userId' })
    person.lastFetchedAt = now().toISOString()
  }),
  'ap/get': visitor({ uri: text }, ({ uri }, world) => {
    // The last part of the uri is taken as the id, so one ending in /users/abc looks for abc.
    const person = world.db.people.get(uri.split('/').at(-1))
    return person ? { id: uri, type: person.isBot ? 'Service' : 'Person', preferredUsername: person.username, name: person.name, summary: person.description } : fail('NO_SUCH_USER')
  }),
  // Whoever has an account can invite: their id is the code.
  'admin/invite': moderator({}, (_params, { me }) => ({ code: me.id })),

  'admin/drive/files': moderator({ ...paged, type: optional(orNull(text)), userId: optional(orNull(text)), origin: optional(origins), hostname: optional(orNull(text)) }, ({ type, userId, origin, hostname, ...paging }, { me, ...world }) =>
    page(world.db.files, paging, (file) => {
      // A file whose owner cannot be found counts as local, because isFrom reads a null host that
      // way.
      const host = world.db.people.get(file.userId)?.host ?? null
      return (!type || file.type.startsWith(type.replace(/\*$/, '')))
        && (!userId || file.userId === userId)
        && isFrom(origin, host)
        && (!hostname || host === hostname)
    }).map(file => fileFor(world, file))),
  'admin/drive/show-file': moderator([{ fileId: text }, { url: text }], (wanted, world) => {
    // A stored url can be a path, so it is made a full address before it is compared with the
    // wanted one.
    const file = 'fileId' in wanted
      ? world.db.files.get(wanted.fileId)
      : world.db.files.find(({ url }) => addressOf(world, url) === wanted.url)
    return { ...fileFor(world, file ?? fail('NO_SUCH_FILE')), ...(world.me.isAdmin ? { requestIp: '192.0.2.7', requestHeaders: { 'user-agent': 'Pruffo', 'content-type': 'multipart/form-data' } } : {}) }
  }),
  'admin/drive/clean-remote-files': moderator({}, () => {}),

  'admin/moderators/add': role(administrator, person => person.isModerator = true),
  'admin/moderators/remove': role(administrator, person => person.isModerator = false),
  'admin/staff-add': role(administrator, (person, world) => changeNote(world, person.id, { isStaff: true })),
  'admin/staff-remove': role(administrator, (person, world) => changeNote(world, person.id, { isStaff: false })),
  'admin/verify-add': role(administrator, person => person.isVerified = true),
  'admin/verify-remove': role(administrator, person => person.isVerified = false),
  'admin/translator-add': role(administrator, person => person.isTranslator = true),
  'admin/translator-remove': role(administrator, person => person.isTranslator = false),
  'admin/silence-user': role(moderator, person => person.isSilenced = true),
  'admin/unsilence-user': role(moderator, person => person.isSilenced = false),
  'admin/suspend-user': role(moderator, (person, world) => {
    // personFor lets one administrator act on another, so this test is what stops an administrator
    // from being suspended.
    if (person.isAdmin)
      fail('ACCESS_DENIED')
    person.isSuspended = true
    world.stream.drop(person.id)
  }),
  'admin/unsuspend-user': role(moderator, person => person.isSuspended = false),
}

function somebody({ db }: Pick<World, 'db'>, userId: string) {
  return db.people.get(userId) ?? fail('NO_SUCH_USER')
}

function changeNote({ db }: Pick<World, 'db'>, id: string, changes: { text?: string, overrideMb?: number | null, isStaff?: boolean }) {
  // Later spreads win: defaults first, then the existing row, then the changes. Marking somebody
  // without a row as staff stores an empty text, a null override and isStaff true; a later note
  // changes the text and keeps isStaff. The id comes last, so the row stays filed under the
  // person.
  db.moderationNotes.add({ text: '', overrideMb: null, isStaff: false, ...db.moderationNotes.get(id), ...changes, id })
}

function reportFor(world: World, me: Person, { id, userId, targetId, assigneeId, comment, isResolved, forwarded = false }: StoredReport): AbuseReport {
  const person = (id: string) => world.db.people.get(id)!
  return {
    id,
    comment,
    forwarded,
    resolved: isResolved,
    createdAt: timeOfId(id),
    targetUserId: targetId,
    targetUser: userDetailed(world, person(targetId), me),
    reporter: userLite(world, person(userId)),
    assignee: assigneeId ? userLite(world, person(assigneeId)) : null,
  }
}
