/*
 * Keeps a list of the account's backups in step with the server. `load` fills it, events of the
 * main channel replace single entries, and `store` leaves the list to those events, while `remove`
 * takes its entry out itself. Call it during a component's setup, and `load` before `isNameTaken`
 * or `remove`, which need the list.
 */
import type { PreferencesBackup } from './preferencesBackup'
import { v4 as newUuid } from 'uuid'
import { onUnmounted, shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { requestDeletion } from '@/core/api/requestDeletion'
import { isRecord } from '@/core/isRecord'
import { apiRequestWithDialog, runWithWaitingDialog } from '@/core/popups/dialogs'
import { onDoubt } from '@/core/router/onReturn'
import { appStream } from '@/core/stream/appStream'
import { withoutCredentials } from './preferencesBackup'

export const backupRegistryScope = ['clientPreferencesProfiles']

/** The account's backups by their keys, as the server tells of them. */
export function useBackups() {
  // Undefined until the first `load`. The ref is shallow, so changes must replace the whole
  // object.
  const backups = shallowRef<Record<string, PreferencesBackup>>()

  async function load() {
    const all = await apiRequest('i/registry/get-all', { scope: backupRegistryScope })
    backups.value = Object.fromEntries(Object.entries(all ?? {}).filter(([, backup]) => isRecord(backup))) as Record<string, PreferencesBackup>
  }
  // Nobody tells of a backup that was deleted elsewhere.
  onDoubt(() => load().catch(error => console.warn('The backups could not be loaded again:', error)))

  const main = appStream.useChannel('main')
  main.on('registryUpdated', ({ scope, key, value }) => {
    // Scopes are arrays, which `===` would compare by identity, hence the JSON. Before the first
    // `load` events are passed over: a single entry would look like the whole list.
    if (backups.value && JSON.stringify(scope) === JSON.stringify(backupRegistryScope) && isRecord(value))
      backups.value = { ...backups.value, [key]: value as unknown as PreferencesBackup }
  })
  onUnmounted(() => main.dispose())

  return {
    backups,
    load,
    isNameTaken: (name: string) => Object.values(backups.value!).some(backup => backup.name === name),
    /** The list changes when the server tells of it. A refusal has been shown. */
    store: (backup: PreferencesBackup, key: string = newUuid()) =>
      apiRequestWithDialog('i/registry/set', { scope: backupRegistryScope, key, value: withoutCredentials(backup) }).catch(() => {}),
    async remove(key: string) {
      await runWithWaitingDialog(requestDeletion('i/registry/remove', { scope: backupRegistryScope, key }))
      // Read after the waiting, so entries that came in meanwhile stay. When the awaited call
      // rejects, the list isn't touched.
      const { [key]: _, ...others } = backups.value!
      backups.value = others
    },
  }
}
