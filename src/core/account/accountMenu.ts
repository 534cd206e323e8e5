import type { AccountMenuOptions } from './accountEntries'
import { openPopupMenu } from '../popups/dialogs'

/** Shows the accounts of this device beside the pressed element. */
export async function openAccountMenu(options: AccountMenuOptions, event: Event): Promise<void> {
  // The event forgets it.
  const anchor = event.currentTarget ?? event.target
  const { accountEntries } = await import('./accountEntries')
  openPopupMenu(await accountEntries(options), anchor, { align: 'left' })
}
