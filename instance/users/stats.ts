/*
 * Counts what a person has done and received, from notes and polls to follows and files.
 * Everything is worked out afresh from the tables, in passes over all notes, follows and files, so
 * the cost grows with the whole instance and not with the person. Deleted notes are dropped once
 * at the start, and the counts of notes, votes and reactions build on that list.
 */
import type { Database } from '../database'
import type { Person } from './records'
import type { UserStats } from '@/core/api/endpoints/users'

export function statsOf(db: Database, { id }: Person): UserStats {
  const notes = db.notes.filter(({ deletedAt }) => !deletedAt)
  const isTheirs = ({ userId }: { userId: string }) => userId === id
  // Looks in the whole table, so a reply still counts when the note it answers is marked as
  // deleted. Replies and renotes by the person themselves count too.
  const isOfTheirs = (noteId: string | null) => noteId !== null && db.notes.get(noteId)?.userId === id
  const theirs = notes.filter(isTheirs)
  // Somebody who voted for two choices appears twice, so the figures count votes and not voters. A
  // note without a poll gives none.
  const votersOf = ({ poll }: typeof notes[number]) => poll?.choices.flatMap(({ voterIds }) => voterIds) ?? []

  const places = (follows: { isLocal: boolean }[]) => {
    // Remote is what remains: of five follows with three local ones, two are remote.
    const local = follows.filter(({ isLocal }) => isLocal).length
    return { all: follows.length, local, remote: follows.length - local }
  }
  // An id without a person gives undefined, not null, and so counts as remote.
  const isLocal = (userId: string) => ({ isLocal: db.people.get(userId)?.host === null })
  const following = places(db.follows.filter(({ fromId }) => fromId === id).map(({ toId }) => isLocal(toId)))
  const followers = places(db.follows.filter(({ toId }) => toId === id).map(({ fromId }) => isLocal(fromId)))
  const files = db.files.filter(isTheirs)

  return {
    notesCount: theirs.length,
    repliesCount: theirs.filter(({ replyId }) => replyId).length,
    renotesCount: theirs.filter(({ renoteId }) => renoteId).length,
    repliedCount: notes.filter(({ replyId }) => isOfTheirs(replyId)).length,
    renotedCount: notes.filter(({ renoteId }) => isOfTheirs(renoteId)).length,
    pollVotesCount: notes.flatMap(votersOf).filter(voterId => voterId === id).length,
    pollVotedCount: theirs.flatMap(votersOf).length,
    sentReactionsCount: notes.flatMap(({ reactions }) => reactions).filter(isTheirs).length,
    receivedReactionsCount: theirs.flatMap(({ reactions }) => reactions).length,
    noteFavoritesCount: db.favorites.filter(isTheirs).length,
    followingCount: following.all,
    localFollowingCount: following.local,
    remoteFollowingCount: following.remote,
    followersCount: followers.all,
    localFollowersCount: followers.local,
    remoteFollowersCount: followers.remote,
    pageLikesCount: 0,
    pageLikedCount: 0,
    driveFilesCount: files.length,
    driveUsage: files.reduce((sum, { size }) => sum + size, 0),
  }
}
