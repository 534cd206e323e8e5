import type { Theme } from '@/core/theme/theme'
import { watch } from 'vue'
import { $instance } from '@/core/instance/instanceMeta'
import { platformName } from '@/core/platform/platform'
import { readStored } from '@/core/storage'
import { ColdStore } from '@/core/stores/ColdStore'
import { $store } from '@/core/stores/preferences'
import { darkBaseTheme, lightBaseTheme } from '@/core/theme/baseThemes'
import { isDeviceDarkMode, onDeviceDarkModeChange } from '@/core/theme/deviceDarkMode'

/** People choose one theme for light and one for dark mode. This is the one for the mode in effect. */
export const chosenTheme = (): Theme => ColdStore.get($store.state.darkMode ? 'darkTheme' : 'lightTheme')

/** Whether a theme has been put on the root: by the host page, which remembers the last start's, or by the client. */
const hasColours = () => document.documentElement.style.getPropertyValue('--bg') !== ''

/** Colours the first screen, and from then on follows the mode, the device and what people choose. */
export async function followChosenTheme() {
  followDevice()
  onDeviceDarkModeChange(() => {
    followDevice()
    // The host page's own colours follow the device, also for somebody who doesn't want that.
    if (!hasColours())
      applyChosenTheme()
  })
  watch($store.reactiveState.darkMode, async () => {
    await applyChosenTheme()
    if (platformName === 'android')
      await (await import('./materialYou')).materialYouService.refresh()
  })
  ColdStore.watch('darkTheme', () => $store.state.darkMode && applyChosenTheme())
  ColdStore.watch('lightTheme', () => $store.state.darkMode || applyChosenTheme())

  if (isShownByHostPage())
    colourBrowser()
  else
    await applyChosenTheme()
  if (platformName === 'android') {
    import('./materialYou').then(({ materialYouService }) => materialYouService.initialize()).catch(error => console.warn('Failed to initialize Material You:', error))
  }
}

/**
 * Where nothing is remembered, or what is can't be read, the host page has the base theme for the device's mode.
 * If what it shows is right, the theme engine can load later.
 */
function isShownByHostPage() {
  if (!hasColours())
    return chosenTheme() === (isDeviceDarkMode() ? darkBaseTheme : lightBaseTheme)
  const [light, dark] = [ColdStore.get('lightTheme')?.base, ColdStore.get('darkTheme')?.base]
  // An update of the client has the colours made anew.
  return readStored('theme') !== undefined
    // The scheme tells which of the two themes it was, unless both have the same.
    && readStored('colorSchema') === ($store.state.darkMode ? dark : light)
    && light !== dark
}

/** Some host pages let the browser's own bars have a colour. */
function colourBrowser() {
  const colour = document.head.querySelector<HTMLMetaElement>('meta[name="theme-color"]')
  if (colour)
    colour.content = getComputedStyle(document.documentElement).getPropertyValue('--htmlThemeColor')
}

async function applyChosenTheme() {
  const { applyTheme } = await import('./applyTheme')
  applyTheme(chosenTheme())
}

/** Whoever chooses a side by hand doesn't want the device to take it back. */
export function chooseDarkMode(isDark: boolean): void {
  ColdStore.set('syncDeviceDarkMode', false)
  $store.set('darkMode', isDark)
}

function followDevice() {
  if (ColdStore.get('syncDeviceDarkMode') && $store.state.darkMode !== isDeviceDarkMode())
    $store.set('darkMode', isDeviceDarkMode())
}

/** Takes over the instance's own themes, once on each device, when the instance has said what it is. What people have chosen by then stays. */
export async function adoptInstanceThemes() {
  if (!$store.state.themeInitial)
    return
  const { defaultLightTheme, defaultDarkTheme } = $instance
  if (defaultLightTheme || defaultDarkTheme) {
    const { parseTheme } = await import('./parseTheme')
    for (const [name, text] of [['lightTheme', defaultLightTheme], ['darkTheme', defaultDarkTheme]] as const) {
      const theme = text && parseTheme(text)
      if (theme && readStored(`orux:${name}`) === undefined)
        ColdStore.set(name, theme)
      else if (text && !theme)
        console.warn(`The instance's default for "${name}" is no theme`)
    }
  }
  $store.set('themeInitial', false)
}
