import { openPopup } from '@/core/popups/popupLayer'

// For visitors: both sign the client in when they succeed.
const signin = () => import('./OvSigninDialog.vue')
const signup = () => import('./OvSignupDialog.vue')

export function openSignin(): void {
  openPopup(signin, { autoSet: true }, {}, 'closed')
}

export function openSignup(): void {
  openPopup(signup, { autoSet: true }, {}, 'closed')
}

/** So that they open at once when somebody asks for them. */
export async function preloadDialogs(): Promise<void> {
  await Promise.allSettled([signin(), signup()])
}
