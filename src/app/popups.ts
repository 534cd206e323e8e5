import { namePopups } from '@/core/popups/popupLayer'
import OvWaitingDialog from '@/dialogs/OvWaitingDialog.vue'

/**
 * What is opened from `core/` and `ui/`, too. They know nothing of what stands above them, and so say its name:
 * `openPopup('OvDialog', …)`. Everybody else says where the component is.
 */
const popups = {
  OvContextMenu: () => import('@/ui/menus/OvContextMenu.vue'),
  OvDialog: () => import('@/dialogs/OvDialog.vue'),
  OvFormDialog: () => import('@/dialogs/OvFormDialog.vue'),
  OvMarkupTooltip: () => import('@/notes/markup/OvMarkupTooltip.vue'),
  OvModalPageWindow: () => import('@/shells/windows/OvModalPageWindow.vue'),
  OvPageWindow: () => import('@/shells/windows/OvPageWindow.vue'),
  OvPopupMenu: () => import('@/ui/menus/OvPopupMenu.vue'),
  OvRipple: () => import('@/ui/overlays/OvRipple.vue'),
  OvSigninDialog: () => import('@/auth/OvSigninDialog.vue'),
  OvSignupDialog: () => import('@/auth/OvSignupDialog.vue'),
  OvToast: () => import('@/ui/display/OvToast.vue'),
  OvTooltip: () => import('@/ui/overlays/OvTooltip.vue'),
  OvUserPreview: () => import('@/users/OvUserPreview.vue'),
  // It comes with the client: where it says that there is no network, nothing could be loaded for it.
  OvWaitingDialog,
  PfMakeAltDialog: () => import('@/auth/PfMakeAltDialog.vue'),
}

type Popups = typeof popups

declare module '@/core/popups/popupLayer' {
  interface NamedPopups extends Popups {}
}

namePopups(popups)
