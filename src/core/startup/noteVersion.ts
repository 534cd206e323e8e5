import { clientVersion } from '../client'
import { appLocalStorage } from '../storage'

/** Remembers the version of the client, and gives the one of the last start. */
export function noteVersion(): string | null {
  const lastVersion = appLocalStorage.getItem('lastVersion')
  if (lastVersion !== clientVersion) {
    appLocalStorage.setItem('lastVersion', clientVersion)
    // It may compile themes in another way.
    appLocalStorage.removeItem('theme')
  }
  return lastVersion
}
