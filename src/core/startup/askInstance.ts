import { $instance, refreshInstanceMeta } from '../instance/instanceMeta'
import { appLocalStorage } from '../storage'
import { ColdStore } from '../stores/ColdStore'
import { $store } from '../stores/preferences'

/** Fetches what the instance says about itself, and does what depends on it. Nobody waits for it. */
export async function askInstance(): Promise<void> {
  try {
    await refreshInstanceMeta()
  }
  catch (error) {
    console.warn('The instance does not say what it is:', error)
    return
  }
  appLocalStorage.setItem('v', $instance.version ?? '')
  if ($store.state.themeInitial)
    await takeDefaultThemes()
}

/** A new device starts with the themes that the instance proposes. */
async function takeDefaultThemes(): Promise<void> {
  const proposals = [['lightTheme', $instance.defaultLightTheme], ['darkTheme', $instance.defaultDarkTheme]] as const
  if (proposals.some(([, text]) => text)) {
    const [{ default: JSON5 }, { validateTheme }] = await Promise.all([import('json5'), import('@/themes/validateTheme')])
    for (const [name, text] of proposals) {
      try {
        const theme = text && JSON5.parse(text)
        if (theme && validateTheme(theme))
          ColdStore.set(name, theme)
      }
      catch (error) {
        console.warn(`The instance's default theme can't be read:`, error)
      }
    }
  }
  $store.set('themeInitial', false)
}
