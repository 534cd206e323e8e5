import type { Paging } from './paging'

/** One try to sign in. */
export interface SigninTry {
  id: string
  success: boolean
  ip: string
  createdAt: string
}

interface Password {
  password: string
}

/** How somebody signs in, and whatever else asks for the password once more. What changes follows by `meUpdated`. */
export interface SecurityEndpoints {
  'i/change-password': { params: { currentPassword: string, newPassword: string }, result: void }
  /** ends every sign-in of the account */
  'i/regenerate_token': { params: Password, result: void }
  'i/signin-history': { params: Paging, result: SigninTry[] }
  /** an empty address takes it away */
  'i/update-email': { params: Password & { email: string }, result: void }
  'i/delete-account': { params: Password, result: void }

  /** begins to set up one-time codes: `qr` is the address of a picture with the same content as `url` */
  'i/2fa/register': { params: Password, result: { qr: string, url: string } }
  /** completes it with a first code */
  'i/2fa/done': { params: { token: string }, result: void }
  'i/2fa/unregister': { params: Password, result: void }
  'i/2fa/password-less': { params: { value: boolean }, result: void }
  'i/2fa/register-key': { params: Password, result: { challengeId: string, /** Base64 */ challenge: string } }
  'i/2fa/key-done': {
    params: Password & {
      name: string
      challengeId: string
      /** a character for each byte */
      clientDataJSON: string
      /** hexadecimal */
      attestationObject: string
    }
    result: void
  }
  'i/2fa/remove-key': { params: Password & { credentialId: string }, result: void }
}
