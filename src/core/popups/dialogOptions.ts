export interface SelectItem<T = any> {
  value: T
  text: string
}

export interface SelectGroup<T = any> {
  label: string
  items: SelectItem<T>[]
}

export interface DialogAction {
  text: string
  primary?: boolean
  callback: () => void
}

/** What the general dialog takes: a message with its buttons, and perhaps a field. */
export interface DialogOptions {
  type?: 'info' | 'success' | 'error' | 'warning' | 'question' | 'waiting'
  /** A page from outside has brought people here: what it wants takes no hasty press. */
  fromOutside?: boolean
  /** whose words these are, where they aren't the client's own */
  asker?: string
  /** markup */
  title?: string
  /** markup */
  text?: string
  input?: {
    type?: string
    placeholder?: string
    default?: string | number | null
  }
  select?: {
    items?: SelectItem[]
    groupedItems?: SelectGroup[]
    default?: unknown
  }
  /** icon classes, in place of the icon of the type */
  icon?: string
  /** in place of the usual buttons */
  actions?: DialogAction[]
  showOkButton?: boolean
  showCancelButton?: boolean
  /** the buttons read yes and no */
  isYesNo?: boolean
  /** false: only the buttons close it, not a press beside it, nor Escape */
  cancelableByBgClick?: boolean
}

export type DialogResult<T = unknown> = { canceled: true, result?: undefined } | { canceled: false, result: T }
