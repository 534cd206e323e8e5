/*
 * Types the calls that find people and list what belongs to them: notes, reactions, follows,
 * statistics and the song playing now. `OfUser` is the parameter they share, joined with `Paging`
 * and filters where a list needs them. Follows and reactions come as rows with an `id` and the
 * person or note nested inside, so a caller has to unwrap them.
 */
import type { NowPlayingSong } from '../records/music'
import type { Note } from '../records/note'
import type { UserDetailed, UserLite } from '../records/user'
import type { Paging } from './paging'

/**
 * Other groups of endpoints import this too, so a field added here becomes a parameter of theirs
 * as well.
 */
export interface OfUser {
  userId: string
}

/** How much somebody has done here so far. */
export type UserStats = Record<
  | 'notesCount' | 'repliesCount' | 'renotesCount' | 'repliedCount' | 'renotedCount' | 'pollVotesCount' | 'pollVotedCount'
  | 'sentReactionsCount' | 'receivedReactionsCount' | 'noteFavoritesCount' | 'followingCount' | 'localFollowingCount'
  | 'remoteFollowingCount' | 'followersCount' | 'localFollowersCount' | 'remoteFollowersCount' | 'pageLikesCount'
  | 'pageLikedCount' | 'driveFilesCount' | 'driveUsage',
  number
>

export interface UserEndpoints {
  'users/show': {
    /**
     * One person by id, one by handle, or several by their ids.
     */
    params: OfUser | { username: string, host?: string | null } | { userIds: string[], limit?: number }
    /**
     * The type doesn't tie the form of the answer to that of the parameters, so a caller has to
     * narrow it, for example with `Array.isArray`.
     */
    result: UserDetailed | UserDetailed[]
  }
  'users/search-by-username-and-host': {
    params: { username?: string, host?: string | null, limit?: number, detail?: boolean }
    /**
     * Stays `UserLite` whatever `detail` says; the fuller fields aren't visible to the compiler.
     */
    result: UserLite[]
  }
  /** by name or handle */
  'users/search': { params: { query: string, limit?: number }, result: UserDetailed[] }
  /** people that the account may like to follow */
  'users/recommendation': { params: Paging, result: UserDetailed[] }
  'users/notes': {
    params: OfUser & Paging & { includeReplies?: boolean, withFiles?: boolean, fileType?: string[], excludeNsfw?: boolean }
    result: Note[]
  }
  'users/reactions': { params: OfUser & Paging, result: { id: string, type: string, note: Note, createdAt: string }[] }
  'users/following': { params: OfUser & Paging, result: { id: string, followee: UserDetailed }[] }
  'users/followers': { params: OfUser & Paging, result: { id: string, follower: UserDetailed }[] }
  /** Without an id they are one's own, and tell how many people have joined by one's invitation. */
  'users/stats': { params: Partial<OfUser>, result: UserStats & { inviteSignups?: number } }
  'music/now-playing': { params: OfUser, result: NowPlayingSong | null }
}
