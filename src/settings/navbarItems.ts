import { $i } from '@/core/account/account'
import { reloadApp } from '@/core/client'

export interface NavbarItem {
  /** the key of its label in the catalogue */
  title: 'notifications' | 'messaging' | 'followRequests' | 'explore' | 'inviteFriends' | 'search' | 'lists' | 'favorites' | 'clip' | 'channel' | 'pages' | 'reload'
  icon: string
  /** Whether it's offered; without it, always. Like `indicated`, it follows the account's record. */
  show?: () => boolean
  /** Whether something new waits there. */
  indicated?: () => boolean
  /** A path, or else an action. */
  to?: string
  action?: (event: MouseEvent) => unknown
}

const signedIn = () => $i !== null

/** What the navigation can hold. The preference `menu` picks from it; the launch pad offers the rest. */
export const navbarItems: Record<string, NavbarItem> = {
  notifications: {
    title: 'notifications',
    icon: 'ph-bell-bold ph-lg',
    show: signedIn,
    indicated: () => !!$i?.hasUnreadNotification,
    to: '/my/notifications',
  },
  messaging: {
    title: 'messaging',
    icon: 'ph-chats-teardrop-bold ph-lg',
    show: signedIn,
    indicated: () => !!$i?.hasUnreadMessagingMessage,
    to: '/my/messaging',
  },
  followRequests: {
    title: 'followRequests',
    icon: 'ph-hand-waving-bold ph-lg',
    show: () => !!$i?.isLocked,
    indicated: () => !!$i?.hasPendingReceivedFollowRequest,
    to: '/my/follow-requests',
  },
  explore: { title: 'explore', icon: 'ph-hash-bold ph-lg', to: '/explore' },
  inviteFriends: { title: 'inviteFriends', icon: 'ph-users-three-bold ph-lg', show: signedIn, to: '/invite-friends' },
  search: { title: 'search', icon: 'ph-magnifying-glass-bold ph-lg', action: async () => (await import('@/explore/quickSearch')).quickSearch() },
  lists: { title: 'lists', icon: 'ph-list-bullets-bold ph-lg', show: signedIn, to: '/my/lists' },
  favorites: { title: 'favorites', icon: 'ph-bookmark-simple-bold ph-lg', show: signedIn, to: '/my/favorites' },
  clips: { title: 'clip', icon: 'ph-paperclip-bold ph-lg', show: signedIn, to: '/my/clips' },
  channels: { title: 'channel', icon: 'ph-television-bold ph-lg', to: '/channels' },
  pages: { title: 'pages', icon: 'ph-file-text-bold ph-lg', to: '/pages' },
  reload: { title: 'reload', icon: 'ph-arrows-clockwise-bold ph-lg', action: () => reloadApp() },
}

export function isOffered({ show }: NavbarItem): boolean {
  return !show || show()
}
