import type { OwnAccount } from '@/core/api/records/account'
import type { NowPlayingSong } from '@/core/api/records/music'
import type { UserDetailed } from '@/core/api/records/user'
import { Table } from '../table'

/** A public key (PEM) that an account signs in with; `id` is the credential's id in hexadecimal. */
export interface SecurityKey {
  id: string
  name: string
  publicKey: string
  lastUsed?: string
}

/** Nothing here ever leaves the instance. */
export interface Secrets {
  passwordHash: string | null
  /** the seed of the one-time codes, Base32 */
  oneTimeSeed: string | null
  securityKeys: SecurityKey[]
}

type StoredProfile = Pick<UserDetailed, 'id' | 'username' | 'host' | 'name' | 'avatarUrl' | 'avatarBlurhash'
  | 'instance' | 'isCat' | 'isLive' | 'isBot' | 'isAdmin' | 'isModerator' | 'isVerified' | 'isOG' | 'isTranslator' | 'description'
  | 'bannerUrl' | 'location' | 'birthday' | 'fields' | 'createdAt' | 'userNumber' | 'isLocked' | 'publicReactions' | 'profileCss'
  | 'isSilenced' | 'isSuspended' | 'usePasswordLessLogin' | 'lastFetchedAt'>

type StoredSettings = Required<Pick<OwnAccount, 'isDeleted' | 'avatarId' | 'bannerId' | 'pinnedNoteIds' | 'pinnedPageId' | 'email'
  | 'emailVerified' | 'emailNotificationTypes' | 'ffVisibility' | 'mutedWords' | 'mutingNotificationTypes'
  | 'lang' | 'showTimelineReplies' | 'alwaysMarkNsfw' | 'autoSensitive'
  | 'autoAcceptFollowed' | 'hideOnlineStatus' | 'noCrawle' | 'isExplorable'
  | 'mutedInstances' | 'receiveAnnouncementEmail' | 'injectFeaturedNote' | 'lastfmUsername'>>

export interface Person extends StoredProfile, StoredSettings, Required<Pick<UserDetailed, 'avatarDecorations'>> {
  lastActiveAt: string
  song: NowPlayingSong | null
  secrets: Secrets
}

export function tables() {
  return {
    people: new Table<Person>(),
    /** by the hash of the credential */
    credentials: new Table<{ id: string, userId: string }>(),
    /** Only for the made-up people, so that `npm start` can tell how to sign in as them. */
    samplePasswords: new Table<{ id: string, username: string, password: string }>(),
  }
}
