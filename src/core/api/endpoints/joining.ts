import type { UserLite } from '../records/user'
import type { CaptchaAnswers } from './account'

export interface InvitationCheck {
  /** missing when it doesn't count */
  isValid?: boolean
  /** why it doesn't count */
  error?: string
  invitation?: { inviter: UserLite, personalMessage?: string }
}

/** Signing up, and coming back after a forgotten password. */
export interface JoiningEndpoints {
  'username/available': { params: { username: string }, result: { available: boolean } }
  'email-address/available': {
    params: { emailAddress: string }
    result: { available: boolean, reason: 'used' | 'format' | 'disposable' | 'mx' | 'smtp' | null }
  }
  'signup': {
    params: { username: string, password: string, emailAddress?: string, invitationCode?: string | null } & Partial<CaptchaAnswers>
    result: void
  }
  /** completes a sign-up by the code of its mail */
  'signup-pending': { params: { code: string }, result: { i: string } }
  /** a second account of whoever asks, with the same password */
  'i/gen-alt': { params: { altUsername: string, password: string }, result: void }
  'invitations/validate': { params: { inviteCode: string }, result: InvitationCheck }
  'invitations/accept': { params: { inviteCode: string, isNewSignup: true }, result: void }
  'request-reset-password': { params: { username: string, email: string }, result: void }
  'reset-password': { params: { token: string, password: string }, result: void }
}
