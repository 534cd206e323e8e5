import { $i } from '@/core/account/account'
import { clientVersion } from '@/core/client'
import { openPopup } from '@/core/popups/popupLayer'
import { readStored, removeStored, writeStored } from '@/core/storage'
import { $store } from '@/core/stores/preferences'

/** Remembers the version of the client, and gives the one of the last start. */
export function noteVersion(): string | null {
  const lastVersion = readStored('lastVersion') ?? null
  if (lastVersion !== clientVersion) {
    writeStored('lastVersion', clientVersion)
    // It may compile themes in another way.
    removeStored('theme')
  }
  return lastVersion
}

/** Tells of a newer version whoever wants to know. */
export async function announceUpdate(lastVersion: string | null): Promise<void> {
  if (!lastVersion || lastVersion === clientVersion || !$store.state.showUpdates || !$i)
    return
  try {
    const { compareVersions } = await import('compare-versions')
    if (compareVersions(clientVersion, lastVersion) > 0)
      openPopup(() => import('@/dialogs/OvUpdated.vue'), {}, {}, 'closed')
  }
  catch (error) {
    console.error('The versions can\'t be compared:', error)
  }
}
