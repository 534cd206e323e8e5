/*
 * Builds the map of global shortcuts and hands it over in one go.
 */
import type { Keymap } from '@/core/input/hotkeys'
import { openPostFormDialog } from '@/compose/openPostFormDialog'
import { $i } from '@/core/account/account'
import { listenToHotkeys } from '@/core/input/hotkeys'
import { $store } from '@/core/stores/preferences'
import { chooseDarkMode } from '@/themes/chosenTheme'

export function bindHotkeys(): void {
  const keymap: Keymap = {
    d: () => chooseDarkMode(!$store.state.darkMode),
    s: async () => (await import('@/explore/quickSearch')).quickSearch(),
  }
  // Looked up once, while binding: for a visitor the key for writing a post doesn't exist at all.
  if ($i)
    keymap['p|n'] = () => openPostFormDialog()
  listenToHotkeys(keymap)
}
