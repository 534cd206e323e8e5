import type { Ref } from 'vue'
import type { UserLite } from '@/core/api/records/user'

interface Entry {
  /** already translated */
  text: string
  /** icon classes */
  icon?: string
  /** a dot for something unread */
  indicate?: boolean
}

export interface MenuLabel {
  type: 'label'
  text: string
}

export interface MenuPending {
  type: 'pending'
}

export interface MenuLink extends Entry {
  type: 'link'
  /** a path of the client */
  to: string
  avatar?: UserLite
}

export interface MenuAnchor extends Entry {
  type: 'a'
  /** any address; one that is no link is shown as plain text */
  href: string
  target?: string
  download?: string
}

export interface MenuUser {
  type: 'user'
  user: UserLite
  active?: boolean
  indicate?: boolean
  action: (event: MouseEvent) => unknown
}

export interface MenuSwitch {
  type: 'switch'
  text: string
  ref: Ref<boolean>
  disabled?: boolean
}

export interface MenuParent {
  type: 'parent'
  text: string
  icon?: string
  children: MenuItem[]
}

export interface MenuButton extends Entry {
  type?: 'button'
  avatar?: UserLite
  danger?: boolean
  /** the current choice: it can't be chosen again */
  active?: boolean
  action: (event: MouseEvent) => unknown
}

/** What the keyboard reaches. */
export type FocusableMenuItem = MenuPending | MenuLink | MenuAnchor | MenuUser | MenuSwitch | MenuParent | MenuButton

export type ShownMenuItem = FocusableMenuItem | MenuLabel | null

/** null is a divider, undefined is skipped, and a promise shows as pending until its entry is known. */
export type MenuItem = ShownMenuItem | undefined | Promise<ShownMenuItem>
