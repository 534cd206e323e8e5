import type { OwnAccount } from '@/core/api/records/account'
import type { Announcement, Antenna, Channel, Clip, UserGroup, UserList } from '@/core/api/records/collections'
import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import type { CustomEmoji } from '@/core/api/records/instance'
import type { NowPlayingSong } from '@/core/api/records/music'
import type { Note } from '@/core/api/records/note'
import type { Notification } from '@/core/api/records/notification'
import type { UserDetailed } from '@/core/api/records/user'

/** A public key (PEM) that an account signs in with; `id` is the credential's id in hexadecimal. */
export interface SecurityKey {
  id: string
  name: string
  publicKey: string
}

/** Nothing here ever leaves the instance. */
export interface Secrets {
  passwordHash: string | null
  /** the seed of the one-time codes, Base32 */
  oneTimeSeed: string | null
  securityKeys: SecurityKey[]
}

type StoredProfile = Pick<UserDetailed, 'id' | 'username' | 'host' | 'name' | 'avatarUrl' | 'avatarBlurhash' | 'avatarDecorations'
  | 'instance' | 'isCat' | 'isLive' | 'isBot' | 'isAdmin' | 'isModerator' | 'isVerified' | 'isOG' | 'isTranslator' | 'description'
  | 'bannerUrl' | 'location' | 'birthday' | 'fields' | 'createdAt' | 'userNumber' | 'isLocked' | 'publicReactions' | 'profileCss'
  | 'isSilenced' | 'isSuspended' | 'usePasswordLessLogin'>

type StoredSettings = Pick<OwnAccount, 'isDeleted' | 'avatarId' | 'bannerId' | 'pinnedNoteIds' | 'pinnedPageId' | 'email'
  | 'emailVerified' | 'emailNotificationTypes' | 'ffVisibility' | 'mutedWords' | 'mutingNotificationTypes'
  | 'lang' | 'showTimelineReplies' | 'alwaysMarkNsfw' | 'autoSensitive'
  | 'autoAcceptFollowed' | 'hideOnlineStatus' | 'noCrawle' | 'isExplorable'>

export interface Person extends StoredProfile, StoredSettings {
  lastActiveAt: string
  song: NowPlayingSong | null
  secrets: Secrets
}

export interface StoredReaction {
  id: string
  userId: string
  reaction: string
}

export interface StoredPoll {
  multiple: boolean
  expiresAt: string | null
  choices: { text: string, voterIds: string[] }[]
  hasEnded?: boolean
}

export interface StoredNote extends Pick<Note, 'id' | 'createdAt' | 'userId' | 'text' | 'cw' | 'visibility' | 'localOnly'
  | 'renoteId' | 'replyId' | 'fileIds'> {
  /** the first note of the conversation */
  threadId: string
  channelId: string | null
  visibleUserIds: string[]
  mentionedUserIds: string[]
  tags: string[]
  poll: StoredPoll | null
  reactions: StoredReaction[]
  repliesCount: number
  renoteCount: number
  pruffoFor: string | null
  url: string | null
  deletedAt: string | null
}

export interface StoredFile extends Omit<DriveFile, 'user'> {
  userId: string
  /** null for the sample pictures, which are files of the project */
  content: Uint8Array | null
}

export interface StoredNotification extends Omit<Notification, 'user' | 'note'> {
  notifieeId: string
  noteId?: string
}

interface OfUser {
  id: string
  userId: string
}

interface Between {
  id: string
  /** who follows, asks, mutes or blocks */
  fromId: string
  toId: string
}

/** Records by id, and in the order of time that their ids give. */
export class Table<T extends { id: string }> {
  readonly #byId = new Map<string, T>()
  #oldestFirst: T[] = []

  constructor(records: Iterable<T> = []) {
    for (const record of records)
      this.add(record)
  }

  get size() {
    return this.#byId.size
  }

  get(id: string | null | undefined): T | undefined {
    return id == null ? undefined : this.#byId.get(id)
  }

  add(record: T): T {
    this.delete(record.id)
    this.#byId.set(record.id, record)
    let index = this.#oldestFirst.length
    while (index > 0 && this.#oldestFirst[index - 1]!.id > record.id)
      index--
    this.#oldestFirst.splice(index, 0, record)
    return record
  }

  delete(id: string): boolean {
    if (!this.#byId.delete(id))
      return false
    this.#oldestFirst = this.#oldestFirst.filter(record => record.id !== id)
    return true
  }

  deleteWhere(test: (record: T) => boolean): number {
    const doomed = this.#oldestFirst.filter(test)
    doomed.forEach(record => this.delete(record.id))
    return doomed.length
  }

  find(test: (record: T) => boolean): T | undefined {
    return this.#oldestFirst.find(test)
  }

  filter(test: (record: T) => boolean): T[] {
    return this.#oldestFirst.filter(test)
  }

  * newestFirst(): Generator<T> {
    const records = this.#oldestFirst
    for (let index = records.length - 1; index >= 0; index--)
      yield records[index]!
  }

  [Symbol.iterator]() {
    return this.#oldestFirst[Symbol.iterator]()
  }
}

/** Everything that the instance knows. Plain records only, so that it can be written to a file as it is. */
export class Database {
  people = new Table<Person>()
  /** by the hash of the credential */
  credentials = new Table<OfUser>()
  registry = new Table<OfUser & { scope: string[], key: string, value: unknown }>()
  notes = new Table<StoredNote>()
  /** custom emojis of other instances */
  remoteEmojis = new Table<CustomEmoji & { host: string }>()
  notifications = new Table<StoredNotification>()
  /** mentions and direct notes that somebody hasn't seen yet */
  unreadNotes = new Table<OfUser & { noteId: string, isDirect: boolean }>()
  follows = new Table<Between>()
  followRequests = new Table<Between>()
  mutes = new Table<Between & { expiresAt: number | null }>()
  blocks = new Table<Between>()
  favorites = new Table<OfUser & { noteId: string }>()
  watchedNotes = new Table<OfUser & { noteId: string }>()
  mutedThreads = new Table<OfUser & { threadId: string }>()
  clips = new Table<Omit<Clip, 'user'> & { noteIds: string[] }>()
  lists = new Table<UserList & { ownerId: string }>()
  groups = new Table<UserGroup & { ownerId: string, userIds: string[] }>()
  groupInvitations = new Table<OfUser & { groupId: string }>()
  messages = new Table<OfUser & { createdAt: string, recipientId: string, text: string, isRead: boolean }>()
  antennas = new Table<Antenna & { ownerId: string, keywords: string[] }>()
  channels = new Table<Channel & { ownerId: string }>()
  files = new Table<StoredFile>()
  folders = new Table<Omit<DriveFolder, 'parent'> & { userId: string }>()
  announcements = new Table<Announcement>()
  abuseReports = new Table<OfUser & { targetId: string, comment: string, isResolved: boolean }>()
  promotions = new Table<{ id: string, noteId: string, expiresAt: number, readBy: string[] }>()
  /** sign-ups that wait for their mail's link, by code */
  pendingSignups = new Table<{ id: string, username: string, passwordHash: string, email: string }>()
  passwordResets = new Table<OfUser>()
  /** phones that want pushes */
  pushTokens = new Table<OfUser>()
  /** Only for the made-up people, so that `npm start` can tell how to sign in as them. */
  samplePasswords = new Table<{ id: string, username: string, password: string }>()

  /** The content as plain lists, a table each. */
  dump(): Record<string, unknown[]> {
    return Object.fromEntries(Object.entries(this).map(([name, table]) => [name, [...table as Table<{ id: string }>]]))
  }

  restore(dump: Record<string, unknown[]>) {
    for (const name of Object.keys(this) as (keyof Database)[]) {
      if (dump[name])
        Object.assign(this, { [name]: new Table(dump[name] as { id: string }[]) })
    }
  }
}
