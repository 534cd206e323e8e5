/*
 * Writes a member's own notes, relations and lists into drive files, and reads such files back. An
 * export gathers the rows that belong to the caller, turns them into text and stores that as an
 * upload. An import goes the other way: it splits an own file into lines, looks up the person each
 * handle means, and then repeats the ordinary relation endpoint for each of them or fills the
 * lists directly. Lines that name nobody known here are passed over.
 */
import type { Answers, Context } from '../endpoint'
import type { Person } from '../users/records'
import type { TransferEndpoints } from '@/core/api/endpoints/transfers'
import type { OfUser } from '@/core/api/endpoints/users'
import { Buffer } from 'node:buffer'
import { formatAcct, parseAcct } from '@/core/text/acct'
import { ownFile, storeUpload } from '../drive/drive'
import { member } from '../endpoint'
import { ApiError, fail } from '../errors'
import { endpoints as relations } from '../following/endpoints'
import { isMuting } from '../following/relations'
import { newId } from '../ids'
import { text, yesOrNo } from '../parameters'
import { findPerson } from '../users/people'

// People stand in the files by their handles, one a line; in a file of lists after the list's name and a comma.

const inactiveAfter = 90 * 24 * 60 * 60_000

export const endpoints: Answers<TransferEndpoints> = {
  'i/export-notes': member({}, (_params, context) => {
    // Only the caller's notes that are not deleted go out, cut down to the named fields, so a
    // field added to notes later stays out of the file until it is listed here.
    const notes = context.db.notes.filter(({ userId, deletedAt }) => userId === context.me.id && !deletedAt)
      .map(({ id, createdAt, text, cw, visibility, replyId, renoteId, fileIds }) => ({ id, createdAt, text, cw, visibility, replyId, renoteId, fileIds }))
    store(context, 'notes.json', JSON.stringify(notes, null, 2))
  }),
  'i/export-following': member({ excludeMuting: yesOrNo, excludeInactive: yesOrNo }, ({ excludeMuting, excludeInactive }, context) => {
    const { db, me } = context
    // Each option only takes people away, and only when it is set. With excludeInactive, somebody
    // last active 91 days ago is left out and somebody active 89 days ago stays.
    const isWanted = ({ id, lastActiveAt }: Person) => !(excludeMuting && isMuting(db, me.id, id))
      && !(excludeInactive && Date.parse(lastActiveAt) < Date.now() - inactiveAfter)
    store(context, 'following.csv', peopleOf(context, db.follows, isWanted))
  }),
  'i/export-mute': member({}, (_params, context) => store(context, 'muting.csv', peopleOf(context, context.db.mutes))),
  'i/export-blocking': member({}, (_params, context) => store(context, 'blocking.csv', peopleOf(context, context.db.blocks))),
  'i/export-user-lists': member({}, (_params, context) => {
    const { db, me } = context
    // Gives one line per member, so a list of three people becomes three lines that start with the
    // same name, and a list without members leaves no trace in the file.
    store(context, 'lists.csv', db.lists.filter(({ ownerId }) => ownerId === me.id)
      .flatMap(({ name, userIds }) => userIds.flatMap(id => db.people.get(id) ?? []).map(person => `${name},${formatAcct(person)}`))
      .join('\n'))
  }),

  'i/import-following': member({ fileId: text }, ({ fileId }, context) => forEachPerson(context, fileId, relations['following/create'])),
  'i/import-muting': member({ fileId: text }, ({ fileId }, context) => forEachPerson(context, fileId, relations['mute/create'])),
  'i/import-blocking': member({ fileId: text }, ({ fileId }, context) => forEachPerson(context, fileId, relations['blocking/create'])),
  'i/import-user-lists': member({ fileId: text }, ({ fileId }, context) => {
    const { db, me } = context
    for (const line of linesOf(context, fileId)) {
      // The first group is greedy and the second takes no comma, so "a,b,c" gives the name "a,b"
      // and the handle "c". A line without a comma matches nothing and is skipped below.
      const [, name, handle = ''] = /^(.*),([^,]*)$/.exec(line) ?? []
      const person = personOf(context, handle)
      if (!name || !person)
        continue
      // Looking the list up anew for each line lets the second line of a new list find what the
      // first one made. A list of that name which the caller already has is added to, not
      // replaced.
      const list = db.lists.find(list => list.ownerId === me.id && list.name === name)
        ?? db.lists.add({ id: newId(), name, ownerId: me.id, userIds: [] })
      // The set keeps the present order and drops repeats, so importing the same file twice
      // changes nothing the second time.
      list.userIds = [...new Set([...list.userIds, person.id])]
    }
  }),
}

type Own = Context<Person>

function store({ me, ...world }: Own, name: string, content: string) {
  storeUpload(world, me, { name, content: Buffer.from(content), type: name.endsWith('json') ? 'application/json' : 'text/csv' })
}

/**
 * Relations count only in the direction from the caller, and ids without a person are dropped
 * before isWanted is asked.
 */
function peopleOf({ db, me }: Own, relations: Iterable<{ fromId: string, toId: string }>, isWanted: (person: Person) => boolean = () => true): string {
  return [...relations].filter(({ fromId }) => fromId === me.id).flatMap(({ toId }) => db.people.get(toId) ?? []).filter(isWanted).map(formatAcct).join('\n')
}

function linesOf({ db, me }: Own, fileId: string): string[] {
  const { content, type } = ownFile(db, me, fileId)
  // A file without content or an image cannot hold handles, so the import stops here before
  // anything is changed.
  if (!content || type.startsWith('image/'))
    fail('INAPPROPRIATE_FILE')
  // Trimming also removes the carriage return that Windows line ends leave behind, which would
  // otherwise become part of the handle.
  return Buffer.from(content).toString().split('\n').map(line => line.trim()).filter(Boolean)
}

function personOf({ db }: Own, handle: string) {
  const { username, host } = parseAcct(handle)
  return findPerson(db, username, host)
}

function forEachPerson(context: Own, fileId: string, relation: { answer: (given: Record<string, unknown> & OfUser, context: Context) => unknown }) {
  for (const person of linesOf(context, fileId).flatMap(line => personOf(context, line) ?? [])) {
    try {
      // Goes through the endpoint's own answer with the caller's context, so an import is bound by
      // the same checks as a single request.
      relation.answer({ userId: person.id }, context)
    }
    catch (error) {
      // It may be so already, or not be wanted by the other one: the next ones are none the worse for it.
      if (!(error instanceof ApiError))
        throw error
    }
  }
}
