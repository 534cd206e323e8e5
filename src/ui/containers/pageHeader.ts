/** A tab of a page's header. */
export interface HeaderTab {
  key?: string
  title: string
  icon?: string
  iconOnly?: boolean
  onClick?: (event: MouseEvent) => void
}

/** A button at the right of a page's header. */
export interface HeaderAction {
  icon: string
  /** shown as its tooltip */
  text: string
  handler: (event: MouseEvent) => unknown
  highlighted?: boolean
}
