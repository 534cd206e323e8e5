import { $i } from './account'
import { askToSignIn } from './requireSignIn'

type Action<Args extends unknown[]> = (...args: Args) => void | Promise<void>

/** An action that needs an account: a visitor is asked to sign in instead. */
export function whenSignedIn<Args extends unknown[]>(action: Action<Args>): Action<Args> {
  return (...args) => $i ? action(...args) : askToSignIn()
}
