/*
 * Ties keys pressed anywhere in the document to actions, except while the key's target lies in a
 * modal dialog or a menu. What `s`, `p` and `n` open is imported when pressed.
 */
import type { Keymap } from '../input/hotkeys'
import { $i } from '../account/account'
import { makeHotkeyHandler } from '../input/hotkeys'
import { $store } from '../stores/preferences'
import { chooseDarkMode } from '../theme/chosenTheme'

export function bindHotkeys(): void {
  const keymap: Keymap = {
    d: () => chooseDarkMode(!$store.state.darkMode),
    s: async () => (await import('@/explore/quickSearch')).quickSearch(),
  }
  // Looked at once, while binding: visitors get no key for writing.
  if ($i)
    keymap['p|n'] = async () => (await import('@/compose/openPostFormDialog')).openPostFormDialog()
  const handle = makeHotkeyHandler(keymap)
  document.addEventListener('keydown', (event) => {
    // A letter pressed in a dialog or a menu mustn't open something else.
    if (!(event.target instanceof Element && event.target.closest('[aria-modal="true"], [role="menu"]')))
      handle(event)
  })
}
