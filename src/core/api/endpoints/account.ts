import type { OwnAccount } from '../records/account'
import type { None } from './paging'

/** What a sign-in gives: the account's id and its credential. */
export interface Credential {
  id: string
  i: string
}

/** Sent back by `signin` when the account has security keys and no proof came along. */
export interface SecurityKeyChallenge {
  /** Base64 */
  challenge: string
  challengeId: string
  /** hexadecimal ids */
  securityKeys: { id: string }[]
}

export interface CaptchaAnswers {
  'hcaptcha-response': string | null
  'g-recaptcha-response': string | null
}

export interface SecurityKeyProof {
  signature: string
  authenticatorData: string
  clientDataJSON: string
  credentialId: string
  challengeId: string
}

/** What people change of their own account; null clears a text. */
export type AccountChanges = Partial<Pick<OwnAccount, 'name' | 'description' | 'location' | 'birthday' | 'lang' | 'isBot' | 'isCat'
  | 'showTimelineReplies' | 'profileCss' | 'fields' | 'avatarId' | 'bannerId' | 'alwaysMarkNsfw' | 'autoSensitive'
  | 'isLocked' | 'autoAcceptFollowed' | 'publicReactions' | 'ffVisibility' | 'hideOnlineStatus' | 'noCrawle' | 'isExplorable' | 'mutedWords'
  | 'mutedInstances' | 'avatarDecorations' | 'mutingNotificationTypes' | 'emailNotificationTypes' | 'receiveAnnouncementEmail' | 'injectFeaturedNote' | 'lastfmUsername' | 'pinnedPageId'>>

export interface AccountEndpoints {
  'i': { params: None, result: OwnAccount }
  /** of the notes that the account's muted words have kept out */
  'i/get-word-muted-notes-count': { params: None, result: { count: number } }
  'i/update': { params: AccountChanges, result: OwnAccount }
  'signin': {
    params: { username: string, password: string, token?: string } & Partial<CaptchaAnswers> & Partial<SecurityKeyProof>
    result: Credential | SecurityKeyChallenge
  }
}
