import type { Theme } from './theme'
import { watch } from 'vue'
import { $instance } from '@/core/instance/instanceMeta'
import { platformName } from '@/core/platform/platform'
import { appLocalStorage } from '@/core/storage'
import { ColdStore } from '@/core/stores/ColdStore'
import { $store } from '@/core/stores/preferences'
import { isDeviceDarkMode, onDeviceDarkModeChange } from './deviceDarkMode'

/** People choose one theme for light and one for dark mode. This is the one for the mode in effect. */
export const chosenTheme = (): Theme => ColdStore.get($store.state.darkMode ? 'darkTheme' : 'lightTheme')

/** Colours the first screen. */
export async function showChosenTheme() {
  followDevice()
  // The host page has put the colours of the last start on the root. They are still right
  // where the two chosen themes can be told apart by their scheme: then the theme engine can load later.
  const shown = appLocalStorage.getItem('theme') && appLocalStorage.getItem('colorSchema')
  if (shown !== chosenTheme()?.base || ColdStore.get('lightTheme')?.base === ColdStore.get('darkTheme')?.base)
    await applyChosenTheme()
}

/** From now on the colours follow the mode, the device and what people choose. */
export function followChosenTheme() {
  watch($store.reactiveState.darkMode, applyChosenTheme)
  ColdStore.watch('darkTheme', () => $store.state.darkMode && applyChosenTheme())
  ColdStore.watch('lightTheme', () => $store.state.darkMode || applyChosenTheme())
  onDeviceDarkModeChange(followDevice)
  if (!appLocalStorage.getItem('theme'))
    void applyChosenTheme()
  if (platformName === 'android') {
    import('./materialYou').then(({ materialYouService }) => materialYouService.initialize()).catch(error => console.warn('Failed to initialize Material You:', error))
  }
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
