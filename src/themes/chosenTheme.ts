import type { Theme } from './theme'
import { watch } from 'vue'
import { $instance } from '@/core/instance/instanceMeta'
import { platformName } from '@/core/platform/platform'
import { appLocalStorage } from '@/core/storage'
import { ColdStore } from '@/core/stores/ColdStore'
import { $store } from '@/core/stores/preferences'
import { darkBaseTheme, lightBaseTheme } from './baseThemes'
import { isDeviceDarkMode, onDeviceDarkModeChange } from './deviceDarkMode'

/** People choose one theme for light and one for dark mode. This is the one for the mode in effect. */
export const chosenTheme = (): Theme => ColdStore.get($store.state.darkMode ? 'darkTheme' : 'lightTheme')

/** Colours the first screen, and from then on follows the mode, the device and what people choose. */
export async function followChosenTheme() {
  followDevice()
  onDeviceDarkModeChange(() => {
    followDevice()
    // The host page's own colours follow the device, also for somebody who doesn't want that.
    void applyChosenTheme()
  })
  watch($store.reactiveState.darkMode, applyChosenTheme)
  ColdStore.watch('darkTheme', () => $store.state.darkMode && applyChosenTheme())
  ColdStore.watch('lightTheme', () => $store.state.darkMode || applyChosenTheme())

  if (!isShownByHostPage())
    await applyChosenTheme()
  if (platformName === 'android') {
    import('./materialYou').then(({ materialYouService }) => materialYouService.initialize()).catch(error => console.warn('Failed to initialize Material You:', error))
  }
}

/**
 * The host page has the colours of the last start, and before the first one those of the base theme for the device's mode.
 * Where they are right, the theme engine can load later.
 */
function isShownByHostPage() {
  if (appLocalStorage.getItem('theme') === null)
    return chosenTheme() === (isDeviceDarkMode() ? darkBaseTheme : lightBaseTheme)
  const [light, dark] = [ColdStore.get('lightTheme')?.base, ColdStore.get('darkTheme')?.base]
  // The scheme tells which of the two themes it was, unless both have the same.
  return appLocalStorage.getItem('colorSchema') === ($store.state.darkMode ? dark : light) && light !== dark
}

async function applyChosenTheme() {
  const { applyTheme } = await import('./applyTheme')
  applyTheme(chosenTheme())
  if (ColdStore.get('materialYouEnabled') && platformName === 'android')
    await (await import('./materialYou')).materialYouService.refresh()
}

function followDevice() {
  if (ColdStore.get('syncDeviceDarkMode') && $store.state.darkMode !== isDeviceDarkMode())
    $store.set('darkMode', isDeviceDarkMode())
}

/** Takes over the instance's own themes, once on each device, when the instance has said what it is. */
export async function adoptInstanceThemes() {
  if (!$store.state.themeInitial)
    return
  const { defaultLightTheme, defaultDarkTheme } = $instance
  if (defaultLightTheme || defaultDarkTheme) {
    const { parseTheme } = await import('./parseTheme')
    for (const [name, text] of [['lightTheme', defaultLightTheme], ['darkTheme', defaultDarkTheme]] as const) {
      const theme = text && parseTheme(text)
      if (theme)
        ColdStore.set(name, theme)
      else if (text)
        console.warn(`The instance's default for "${name}" is no theme`)
    }
  }
  $store.set('themeInitial', false)
}
