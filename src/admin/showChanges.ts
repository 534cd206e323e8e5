import { refreshInstanceMeta } from '@/core/instance/instanceMeta'

/** What the staff has changed shows at once wherever people meet it: in this window, too. */
export function showChanges(): void {
  refreshInstanceMeta().catch(error => console.warn('The instance does not say what it is now:', error))
}
