import type { Permission } from '@/core/api/vocabularies'
import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { $i } from '@/core/account/account'
import { getAccounts } from '@/core/account/storedAccounts'
import { permissions } from '@/core/api/vocabularies'
import { reloadApp } from '@/core/client'
import { ColdStore } from '@/core/stores/ColdStore'
import { pluginInterpreters } from './pluginInterpreters'

/** Those that there are, of what a stranger's text asks for. */
export function knownPermissions(wanted: readonly unknown[]): Permission[] {
  return permissions.filter(permission => wanted.includes(permission))
}

/** The plugins of those who have an account on this device. Other people's rest until they are back. */
export async function ownPlugins(): Promise<InstalledPlugin[]> {
  if (!$i)
    return []
  const people = [$i, ...await getAccounts()].map(({ id }) => id)
  const plugins = ColdStore.get('plugins')
  // Whoever has those of earlier versions now keeps them.
  const known = plugins.map(plugin => ({ installerId: $i!.id, ...plugin }))
  if (plugins.some(({ installerId }) => !installerId))
    ColdStore.set('plugins', known)
  return known.filter(({ installerId }) => people.includes(installerId))
}

/** A plugin acts for the account that has allowed it to, and for no other that signs in on this device. */
export function tokenOf({ token, tokenUserId }: InstalledPlugin): string | null {
  return token && tokenUserId === $i?.id ? token : null
}

/**
 * Changes the plugins of this device and reloads the app, since what a plugin has added to the client stays as long as
 * the page does. Those that have changed end at once.
 */
export async function changePlugins(
  change: (plugins: InstalledPlugin[]) => InstalledPlugin[],
  beforeReload?: () => Promise<void>,
): Promise<void> {
  const before = ColdStore.get('plugins')
  const plugins = change(before)
  if (!ColdStore.set('plugins', plugins))
    throw new Error('There is no room on this device.')
  for (const plugin of before) {
    if (!plugins.includes(plugin))
      pluginInterpreters.get(plugin.id)?.abort()
  }
  await beforeReload?.()
  await reloadApp()
}

export function changePlugin(id: string, changes: Partial<InstalledPlugin>): Promise<void> {
  return changePlugins(plugins => plugins.map(plugin => plugin.id === id ? { ...plugin, ...changes } : plugin))
}
