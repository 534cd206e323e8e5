/*
 * Supplies complete user and note records for tests. Given fields are spread last over the
 * defaults, and only at the top level: a given reactions object replaces the default one whole.
 */
import type { Note } from '@/core/api/records/note'
import type { UserLite } from '@/core/api/records/user'

/** A person as tests need one; give what matters to the case. */
export function userFixture(fields: Partial<UserLite> = {}): UserLite {
  return {
    id: 'amy',
    username: 'amy',
    host: null,
    name: 'Amy',
    avatarUrl: null,
    avatarBlurhash: null,
    avatarDecorations: [],
    emojis: [],
    onlineStatus: 'unknown',
    isCat: false,
    isLive: false,
    isBot: false,
    isAdmin: false,
    isModerator: false,
    isVerified: false,
    isOG: false,
    isTranslator: false,
    ...fields,
  }
}

/**
 * The default has no text, files, poll or echoed note. Giving another user leaves userId at "amy"
 * unless that is given too.
 */
export function noteFixture(fields: Partial<Note> = {}): Note {
  return {
    id: 'n1',
    createdAt: '2027-01-01T00:00:00.000Z',
    userId: 'amy',
    user: userFixture(),
    text: null,
    cw: null,
    visibility: 'public',
    localOnly: false,
    renoteId: null,
    replyId: null,
    fileIds: [],
    files: [],
    reactions: {},
    ...fields,
  }
}
