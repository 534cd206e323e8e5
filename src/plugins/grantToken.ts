import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { askForToken } from '@/apps/askForToken'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { i18n } from '@/locales/i18n'
import { knownPermissions, tokenOf } from './installedPlugins'

/** Lets people decide about the permissions that a plugin wants. False when they close the window instead. */
export async function grantToken(plugin: InstalledPlugin): Promise<Pick<InstalledPlugin, 'token' | 'tokenUserId'> | false> {
  // A backup may bring any.
  const permissions = knownPermissions(plugin.permissions ?? [])
  if (!permissions.length)
    return { token: null }
  if (tokenOf(plugin))
    return { token: plugin.token, tokenUserId: plugin.tokenUserId }
  const draft = await askForToken({
    title: i18n.ts.tokenRequested,
    information: i18n.ts.pluginTokenRequestedDescription,
    initialName: String(plugin.name),
    initialPermissions: permissions,
  })
  if (!draft)
    return false
  const { token } = await apiRequest('orauth/gen-token', { session: null, name: draft.name, permission: draft.permissions })
  return { token, tokenUserId: $i?.id }
}
