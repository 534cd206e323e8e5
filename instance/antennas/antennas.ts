/*
 * Decides which notes an antenna catches, and remembers which antennas have caught something
 * unread. Caught notes aren't stored here: `caughtBy` builds a test from the settings that can be
 * put to any note. For each new note `tellAntennas` marks the antennas that catch it and tells
 * their owners, and `markAntennaRead` takes such a mark away again. Whether something is unread is
 * worked out from these marks whenever it is asked.
 */
import type { Database } from '../database'
import type { StoredNote } from '../notes/records'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { AntennaSettings } from '@/core/api/endpoints/antennas'
import type { Antenna } from '@/core/api/records/collections'
import { parseAcct } from '@/core/text/acct'
import { fail } from '../errors'
import { isIgnoring } from '../following/relations'
import { isListed, isPureRenote } from '../notes/noteView'
import { Table } from '../table'
import { findPerson } from '../users/people'

export interface StoredAntenna extends AntennaSettings {
  id: string
  ownerId: string
}

export function tables() {
  return {
    antennas: new Table<StoredAntenna>(),
    /** the ids of antennas that have caught something since they were read */
    unreadAntennas: new Table<{ id: string }>(),
  }
}

export function antennaFor(db: Database, { ownerId, ...antenna }: StoredAntenna): Antenna {
  return { ...antenna, hasUnreadNote: db.unreadAntennas.get(antenna.id) !== undefined }
}

/**
 * A missing antenna and somebody else's get the same refusal, so the answer doesn't give away
 * which ids exist. A visitor has no id and owns none.
 */
export function ownAntenna(db: Database, me: Person | null, antennaId: string): StoredAntenna {
  const antenna = db.antennas.get(antennaId)
  return antenna && antenna.ownerId === me?.id ? antenna : fail('NO_SUCH_ANTENNA')
}

/** Which notes an antenna catches. */
export function caughtBy(db: Database, stored: StoredAntenna): (note: StoredNote) => boolean {
  const { caseSensitive, withReplies, withFile, ...antenna } = antennaFor(db, stored)
  // Authors and words are prepared once, and the returned function then runs for each note. It
  // doesn't see later changes to the antenna's settings.
  const authors = authorsOf(db, antenna)
  const spell = (text: string) => caseSensitive ? text : text.toLowerCase()
  // Blank words go first, then groups left without words, since an empty group would hold for
  // every note. So `[['boat', '', 'river'], ['tea']]` becomes two groups, and `[['']]` becomes
  // none.
  const [wanted, unwanted] = [antenna.keywords, antenna.excludeKeywords].map(groups => groups
    .map(words => words.filter(word => word.trim()).map(spell))
    .filter(words => words.length > 0)) as [string[][], string[][]]
  return (note) => {
    // An absent warning or text joins as an empty string. The line break keeps a word from being
    // found across the two.
    const text = spell([note.cw, note.text].join('\n'))
    const holds = (words: string[]) => words.every(word => text.includes(word))
    // Within a group every word must occur; of several groups one is enough. Without wanted words,
    // pure renotes are left out.
    return (!authors || authors.has(note.userId))
      && (withReplies || note.replyId === null)
      && (!withFile || note.fileIds.length > 0)
      && (wanted.length ? wanted.some(holds) : !isPureRenote(note))
      && !unwanted.some(holds)
  }
}

/** Null stands for everybody. */
function authorsOf(db: Database, { src, users, userListId, userGroupId }: Pick<Antenna, 'src' | 'users' | 'userListId' | 'userGroupId'>): Set<string> | null {
  if (src === 'users') {
    // A handle that finds nobody adds nothing, so if none is found the antenna catches nothing.
    return new Set(users.flatMap((handle) => {
      const { username, host } = parseAcct(handle.trim())
      return findPerson(db, username, host)?.id ?? []
    }))
  }
  // If the list is gone the set is empty, which means nobody; null would mean everybody.
  if (src === 'list')
    return new Set(db.lists.get(userListId)?.userIds)
  if (src === 'group') {
    const group = db.groups.get(userGroupId)
    // The owner is added to the members by hand.
    return new Set(group && [group.ownerId, ...group.userIds])
  }
  return null
}

/** Tells the owners of all antennas that catch a new note. */
export function tellAntennas({ db, stream }: World, note: StoredNote) {
  for (const antenna of db.antennas) {
    const owner = db.people.get(antenna.ownerId)
    // `caughtBy` stands last because it prepares authors and words anew for each antenna.
    if (!owner || owner.id === note.userId || isIgnoring(db, owner.id, note.userId) || !isListed(db, note, owner) || !caughtBy(db, antenna)(note))
      continue
    // The mark comes before the event, so that the antenna sent along already says
    // `hasUnreadNote`.
    db.unreadAntennas.add({ id: antenna.id })
    stream.tell(owner.id, 'main', 'unreadAntenna', antennaFor(db, antenna))
  }
}

export function hasUnreadAntenna(db: Database, { id: ownerId }: Person): boolean {
  return db.antennas.find(antenna => antenna.ownerId === ownerId && db.unreadAntennas.get(antenna.id) !== undefined) !== undefined
}

export function markAntennaRead({ db, stream }: World, me: Person, antennaId: string) {
  // Only an antenna that was unread can set this off, and only if no other of the owner's is
  // unread: with two unread, reading the first tells nothing.
  if (db.unreadAntennas.delete(antennaId) && !hasUnreadAntenna(db, me))
    stream.tell(me.id, 'main', 'readAllAntennas', undefined)
}
