import type { FfVisibility } from '../vocabularies'
import type { UserDetailed } from './user'

export interface UnreadFlags {
  hasUnreadNotification: boolean
  hasUnreadMentions: boolean
  hasUnreadSpecifiedNotes: boolean
  hasUnreadMessagingMessage: boolean
  hasUnreadAntenna: boolean
  hasUnreadAnnouncement: boolean
  hasUnreadChannel: boolean
}

/** Words that must all occur, or the text of a regular expression such as `/cat/i`. */
export type MuteRule = string[] | string

/** The accounts on outside services that an account is linked with. */
export interface Integrations {
  twitter?: { screenName: string }
  discord?: { id: string, username: string, discriminator: string }
  github?: { login: string }
  spotify?: { externalUserId: string, username: string }
}

/** The account's own record, as the endpoint `i` answers it. */
export interface OwnAccount extends Omit<UserDetailed, 'securityKeys'>, UnreadFlags {
  isDeleted: boolean
  avatarId: string | null
  bannerId: string | null
  pinnedNoteIds: string[]
  pinnedPageId: string | null
  email: string | null
  emailVerified: boolean
  /** Here and below, types may stand that this client doesn't know. */
  emailNotificationTypes: string[]
  receiveAnnouncementEmail?: boolean
  securityKeys: boolean
  securityKeysList?: { id: string, name: string, lastUsed: string }[]
  ffVisibility: FfVisibility
  mutedWords: MuteRule[]
  /** host names */
  mutedInstances: string[]
  mutingNotificationTypes: string[]
  /** a language code */
  lang?: string | null
  showTimelineReplies?: boolean
  alwaysMarkNsfw?: boolean
  autoSensitive?: boolean
  /** while `isLocked`: requests of people whom the account follows are accepted by themselves */
  autoAcceptFollowed?: boolean
  hideOnlineStatus?: boolean
  /** search engines are asked to leave the profile out */
  noCrawle?: boolean
  isExplorable?: boolean
  /** Notes that many people liked may come into the timelines. */
  injectFeaturedNote?: boolean
  lastfmUsername?: string | null
  integrations?: Integrations
  /** what the account's roles allow */
  policies: { avatarDecorationLimit?: number, [name: string]: unknown }
  hasPendingReceivedFollowRequest: boolean
}
