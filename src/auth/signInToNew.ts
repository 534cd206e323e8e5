import type { Credential } from '@/core/api/endpoints/account'
import { isAPIError } from '@/core/api/request'
import { askAsVisitor } from './askAsVisitor'

/** For a form that makes an account: gives the function that signs in to it, however much has been lost on the way. */
export function signInToNew(): (account: { username: string, password: string }, creation: Promise<unknown>) => Promise<Credential> {
  /** Once an answer was missing, only signing in tells whether the account is there. */
  let mayExist = false

  return async (account, creation) => {
    const refusal = await creation.then(() => undefined, (error: unknown) => error)
    mayExist ||= !isAPIError(refusal)
    const signin = mayExist ? askAsVisitor('signin', account) as Promise<Credential> : Promise.reject(refusal)
    return signin.catch(error => Promise.reject(refusal ?? error))
  }
}
