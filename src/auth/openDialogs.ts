import { openPopup } from '@/core/popups/popupLayer'

// For visitors: both sign the client in when they succeed.

export function openSignin(): void {
  openPopup(() => import('./OvSigninDialog.vue'), { autoSet: true }, {}, 'closed')
}

export function openSignup(): void {
  openPopup(() => import('./OvSignupDialog.vue'), { autoSet: true }, {}, 'closed')
}
