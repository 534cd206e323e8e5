import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { showAlert } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'
import { tokenOf } from './installedPlugins'

/** Lets people decide about the permissions that a plugin wants. False when it gets none, and so can't work. */
export async function grantToken(plugin: InstalledPlugin): Promise<Pick<InstalledPlugin, 'token' | 'tokenUserId'> | false> {
  if (!plugin.permissions?.length)
    return { token: null }
  if (tokenOf(plugin))
    return plugin
  await showAlert({ type: 'error', text: i18n.ts._plugin.noPermissionsYet })
  return false
}
