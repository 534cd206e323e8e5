/*
 * Draws the numbers behind the charts, each as a series with one point per day or hour, the newest
 * first. A handler picks the records it needs, usually splits them into local and remote ones, and
 * hands their creation times to countByTime or totalByTime. The small functions at the end shape
 * the groups that several charts share. Removals aren't counted anywhere, so every series of
 * decreases is zeros of the right length.
 */
import type { StoredFile } from '../drive/records'
import type { Answers } from '../endpoint'
import type { StoredNote } from '../notes/records'
import type { Forms } from '../parameters'
import type { ChartEndpoints, Series, Span } from '@/core/api/endpoints/charts'
import { visitor } from '../endpoint'
import { isPureRenote } from '../notes/noteView'
import { oneOf, optional, text, wholeFrom } from '../parameters'
import { countByTime, madeUp, totalByTime } from './series'

/**
 * All that a record needs to be counted over time.
 */
interface Dated { createdAt: string }

/**
 * The limit is the number of points, 1 to 500; left out, the series functions take 90.
 */
const spanned: Forms<Span> = { span: oneOf(['day', 'hour']), limit: optional(wholeFrom(1, 500)) }

/** From the instance's own records; what it has none of (other instances) is made up, and steady. */
export const endpoints: Answers<ChartEndpoints> = {
  'charts/federation': visitor(spanned, span => ({
    inboxInstances: madeUp(span, 14, 1),
    deliveredInstances: madeUp(span, 18, 2),
    stalled: madeUp(span, 1, 3),
    pubActive: madeUp(span, 11, 4),
    subActive: madeUp(span, 13, 5),
    pubsub: madeUp(span, 9, 6),
    pub: madeUp(span, 12, 7),
    sub: madeUp(span, 15, 8),
  })),
  'charts/ap-request': visitor(spanned, span => ({
    inboxReceived: madeUp(span, 320, 9),
    deliverSucceeded: madeUp(span, 210, 10),
    deliverFailed: madeUp(span, 4, 11),
  })),
  'charts/users': visitor(spanned, (span, { db }) => {
    // A host of null marks somebody of this instance.
    const [local, remote] = sides([...db.people], ({ host }) => host === null)
    return { local: flow(local, span), remote: flow(remote, span) }
  }),
  'charts/active-users': visitor(spanned, (span, { db }) => {
    const writers = distinctByTime([...db.notes], span)
    // Reading leaves no record, so it's made up around 70% of all people: 10 people give an
    // average of 7. readWrite takes the larger of the two at each point, so it doesn't fall below
    // the writers.
    const read = madeUp(span, db.people.size * 0.7, 12)
    // The number passed is both the average and part of the seed: registered(5) swings around 5
    // with seed 18, so each of the six lines has its own course.
    const registered = (age: number) => madeUp(span, age, 13 + age)
    return {
      readWrite: read.map((readers, index) => Math.max(readers, writers[index]!)),
      write: writers,
      read,
      registeredWithinWeek: registered(1),
      registeredWithinMonth: registered(2),
      registeredWithinYear: registered(5),
      registeredOutsideWeek: registered(7),
      registeredOutsideMonth: registered(6),
      registeredOutsideYear: registered(3),
    }
  }),
  'charts/notes': visitor(spanned, (span, { db }) => {
    // A note whose author isn't found counts as remote, since undefined isn't null.
    const [local, remote] = sides([...db.notes], ({ userId }) => db.people.get(userId)?.host === null)
    return {
      local: { ...flow(local, span), diffs: kinds(local, span) },
      remote: { ...flow(remote, span), diffs: kinds(remote, span) },
    }
  }),
  'charts/drive': visitor(spanned, (span, { db }) => {
    const [local, remote] = sides([...db.files], ({ userId }) => db.people.get(userId)?.host === null)
    return { local: storage(local, span), remote: storage(remote, span) }
  }),
  'charts/instance': visitor({ ...spanned, host: text }, ({ host, ...span }, { db }) => {
    const people = db.people.filter(person => person.host === host)
    // Notes and files carry no host themselves, so they're matched through the ids of that host's
    // people.
    const ids = new Set(people.map(({ id }) => id))
    const files = db.files.filter(({ userId }) => ids.has(userId))
    return {
      users: flow(people, span),
      notes: flow(db.notes.filter(({ userId }) => ids.has(userId)), span),
      following: flow([], span),
      followers: flow([], span),
      requests: { received: madeUp(span, 40, 20), succeeded: madeUp(span, 36, 21), failed: madeUp(span, 1, 22) },
      drive: {
        incUsage: storage(files, span).incSize,
        decUsage: none(span),
        totalUsage: totalByTime(times(files), span, index => files[index]!.size),
        incFiles: countByTime(times(files), span),
        decFiles: none(span),
        totalFiles: totalByTime(times(files), span),
      },
    }
  }),
  'charts/user/notes': visitor({ ...spanned, userId: text }, ({ userId, ...span }, { db }) => {
    const notes = db.notes.filter(note => note.userId === userId)
    return { inc: countByTime(times(notes), span), dec: none(span), diffs: kinds(notes, span) }
  }),
  'charts/user/following': visitor({ ...spanned, userId: text }, ({ userId, ...span }, { db }) => {
    const isLocal = (id: string) => db.people.get(id)?.host === null
    // Sorted by the other end of the follow: here by whom the person follows, below by who follows
    // the person.
    const [followed, followedElsewhere] = sides(db.follows.filter(({ fromId }) => fromId === userId), ({ toId }) => isLocal(toId))
    const [followers, followersElsewhere] = sides(db.follows.filter(({ toId }) => toId === userId), ({ fromId }) => isLocal(fromId))
    // When somebody began to follow isn't kept: today's number stands for the whole time.
    const total = (list: unknown[]) => ({ total: none(span).map(() => list.length) })
    return {
      local: { followings: total(followed), followers: total(followers) },
      remote: { followings: total(followedElsewhere), followers: total(followersElsewhere) },
    }
  }),
  'charts/user/drive': visitor({ ...spanned, userId: text }, ({ userId, ...span }, { db }) => {
    const { incSize, decSize } = storage(db.files.filter(file => file.userId === userId), span)
    return { incSize, decSize }
  }),
}

/**
 * Splits in two without losing any record, and keeps the order within each half.
 */
function sides<T>(records: T[], isLocal: (record: T) => boolean): [local: T[], remote: T[]] {
  return [records.filter(isLocal), records.filter(record => !isLocal(record))]
}

/**
 * Keeps the order of the records. The weights rely on this, as they find a file by the index of
 * its time.
 */
function times(records: Dated[]): string[] {
  return records.map(({ createdAt }) => createdAt)
}

/**
 * Zeros, as many as the span asks for, so the series lines up with its neighbours.
 */
function none(span: Span): Series {
  return countByTime([], span)
}

/**
 * For records that only grow in number. The total starts from today's count and goes back: 5 now
 * with 2 added in the newest span makes 5, then 3.
 */
function flow(records: Dated[], span: Span) {
  return { inc: countByTime(times(records), span), dec: none(span), total: totalByTime(times(records), span) }
}

/**
 * withFile overlaps the others: a reply with a picture counts under both reply and withFile. A
 * normal note is neither a pure renote nor a reply.
 */
function kinds(notes: StoredNote[], span: Span) {
  const count = (isKind: (note: StoredNote) => boolean) => countByTime(times(notes.filter(isKind)), span)
  return {
    renote: count(isPureRenote),
    reply: count(({ replyId }) => replyId !== null),
    normal: count(note => !isPureRenote(note) && note.replyId === null),
    withFile: count(({ fileIds }) => fileIds.length > 0),
  }
}

/**
 * Sizes are added up by weighting each time with its file's size, while the counts take 1 for each
 * file.
 */
function storage(files: StoredFile[], span: Span) {
  return {
    incSize: countByTime(times(files), span, index => files[index]!.size),
    decSize: none(span),
    incCount: countByTime(times(files), span),
    decCount: none(span),
  }
}

/**
 * Counts authors, not notes. Each author gets a series cut down to 0 or 1 per point, and these are
 * added up: [3, 0] and [1, 2] become [1, 0] and [1, 1], which gives [2, 1]. Starting from zeros
 * makes the result hold when there are no notes.
 */
function distinctByTime(notes: StoredNote[], span: Span): Series {
  return [...new Set(notes.map(({ userId }) => userId))]
    .map(author => countByTime(times(notes.filter(({ userId }) => userId === author)), span).map(count => Math.min(1, count)))
    .reduce((sum, active) => sum.map((count, index) => count + active[index]!), none(span))
}
