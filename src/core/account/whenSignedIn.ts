import { requireSignIn } from './requireSignIn'

/** An action that needs an account: a visitor is asked to sign in instead. */
export function whenSignedIn<Args extends unknown[]>(action: (...args: Args) => void | Promise<void>): (...args: Args) => void | Promise<void> {
  return (...args) => {
    try {
      requireSignIn()
    }
    catch {
      return
    }
    return action(...args)
  }
}
