import type { CaptchaAnswers } from './account'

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
  'invitations/accept': { params: { inviteCode: string, isNewSignup: true }, result: void }
  'request-reset-password': { params: { username: string, email: string }, result: void }
  'reset-password': { params: { token: string, password: string }, result: void }
}
