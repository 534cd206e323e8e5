import type { FfVisibility, NotificationType } from '../vocabularies'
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

/** The account's own record, as the endpoint `i` answers it. */
export interface OwnAccount extends Omit<UserDetailed, 'securityKeys'>, UnreadFlags {
  isDeleted: boolean
  avatarId: string | null
  bannerId: string | null
  pinnedNoteIds: string[]
  pinnedPageId: string | null
  email: string | null
  emailVerified: boolean
  emailNotificationTypes: string[]
  securityKeys: boolean
  ffVisibility: FfVisibility
  mutedWords: MuteRule[]
  mutingNotificationTypes: NotificationType[]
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
  policies: Record<string, unknown>
  hasPendingReceivedFollowRequest: boolean
}
