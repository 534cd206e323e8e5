/*
 * Recolours the chosen theme with the colours that the phone reports. Starting up checks for
 * support, then follows the `materialYouEnabled` setting: turning it on asks for the colours,
 * fills gaps from the defaults and applies a derived theme, while turning it off applies the
 * chosen theme again. The service's refs hold the state between these steps, and a refresh does
 * nothing until `isEnabled` is true.
 */
import type { Theme } from '@/core/theme/theme'
import { ref, shallowRef } from 'vue'
import { getSystemColors, hasSystemColors } from '@/core/platform/materialYouColors'
import { ColdStore } from '@/core/stores/ColdStore'
import { $store } from '@/core/stores/preferences'
import { applyTheme } from './applyTheme'
import { chosenTheme } from './chosenTheme'

/** The phone's names for its colours, with what stands in for one that it doesn't tell. */
const defaultColors = {
  'primary': '#6750A4',
  'on-primary': '#FFFFFF',
  'primary-container': '#EADDFF',
  'on-primary-container': '#21005D',
  'secondary': '#625B71',
  'on-secondary': '#FFFFFF',
  'secondary-container': '#E8DEF8',
  'on-secondary-container': '#1D192B',
  'tertiary': '#7D5260',
  'on-tertiary': '#FFFFFF',
  'tertiary-container': '#FFD8E4',
  'on-tertiary-container': '#31111D',
  'error': '#BA1A1A',
  'on-error': '#FFFFFF',
  'error-container': '#FFDAD6',
  'on-error-container': '#410002',
  'background': '#FFFBFE',
  'on-background': '#1C1B1F',
  'surface': '#FFFBFE',
  'on-surface': '#1C1B1F',
  'surface-variant': '#E7E0EC',
  'on-surface-variant': '#49454F',
  'outline': '#79747E',
  'outline-variant': '#CAC4D0',
  'shadow': '#000000',
  'scrim': '#000000',
  'inverse-surface': '#313033',
  'inverse-on-surface': '#F4EFF4',
  'inverse-primary': '#D0BCFF',
}

/**
 * Taken from the defaults, so a role added there becomes part of the colour set too.
 */
type Role = keyof typeof defaultColors
export type MaterialYouColorSet = Record<Role, string>

/** Which properties of the theme take which of the phone's colours. */
const propertiesByRole: Partial<Record<Role, string[]>> = {
  'primary': ['accent', 'accentDarken', 'buttonGradateA', 'inputBorderHover', 'link', 'mention'],
  'on-primary': ['fgOnAccent'],
  'primary-container': ['accentedBg', 'accentLighten'],
  'secondary': ['buttonGradateB', 'success', 'renote'],
  'secondary-container': ['buttonHoverBg', 'successBg', 'messageHoverBg'],
  'tertiary': ['warn', 'hashtag'],
  'tertiary-container': ['warnBg'],
  'error': ['error'],
  'error-container': ['errorBg'],
  'background': ['bg', 'htmlThemeColor'],
  'on-background': ['fg'],
  'surface': ['panel', 'popup', 'navBg', 'panelBg', 'sidebarBg', 'headerBg'],
  'on-surface': ['navFg', 'sidebarFg', 'headerFg'],
  'surface-variant': ['buttonBg', 'panelHeaderBg', 'cwBg', 'notificationBg', 'messageBg'],
  'on-surface-variant': ['panelHeaderFg', 'cwFg', 'notificationFg'],
  'outline': ['inputBorder'],
  'outline-variant': ['divider', 'panelHeaderDivider'],
  'shadow': ['shadow'],
  'inverse-surface': ['inverseBg'],
  'inverse-on-surface': ['inverseFg'],
}

/** Android phones derive colours from their wallpaper. Where people want it, the client follows them. */
export const materialYouService = {
  isSupported: ref(false),
  isEnabled: ref(false),
  materialColors: shallowRef<MaterialYouColorSet | null>(null),

  /** Once, when the client starts; from then on the setting is followed. */
  async initialize() {
    // Where there is no support the setting isn't watched at all, so `isEnabled` stays false and a
    // later refresh returns at once.
    this.isSupported.value = await hasSystemColors()
    if (!this.isSupported.value)
      return
    // An arrow function, so that `this` is still the service when the store calls it.
    const follow = async (enabled: boolean) => {
      this.isEnabled.value = enabled
      if (enabled)
        return this.refresh()
      // Cleared before the plain theme is applied, so that no colours linger while the feature is
      // off.
      this.materialColors.value = null
      applyTheme(chosenTheme())
    }
    ColdStore.watch('materialYouEnabled', follow)
    // The watcher is for later changes; a setting that is already on has to be followed by hand.
    if (ColdStore.get('materialYouEnabled'))
      await follow(true)
  },

  /** Asks the phone again and shows its colours, which are never stored: the chosen theme stays what it is. */
  async refresh() {
    if (!this.isEnabled.value)
      return
    // Remembered from before the wait, to tell afterwards whether the answer still fits the mode.
    const { darkMode } = $store.state
    // A failure becomes an empty answer, which is then handled like a phone that tells no colours.
    const answer = await getSystemColors(darkMode).catch((error) => {
      console.warn('Failed to get native system colors:', error)
      return {}
    })
    // Meanwhile the feature may be off again, or the mode another one.
    if (!this.isEnabled.value || darkMode !== $store.state.darkMode)
      return
    // An empty answer gives null rather than a full set of defaults, and then no theme is applied
    // here.
    this.materialColors.value = Object.keys(answer).length ? withDefaults(answer) : null
    if (this.materialColors.value)
      applyTheme(colouredTheme(chosenTheme(), this.materialColors.value), false)
  },
}

/**
 * Goes through the default roles, so the result has each of them and nothing else. With only
 * `primary: '#112233'` told, that one is kept and the others come from the defaults; an empty
 * string counts as not told.
 */
function withDefaults(colors: Partial<MaterialYouColorSet>): MaterialYouColorSet {
  return Object.fromEntries(Object.entries(defaultColors).map(([role, color]) => [role, colors[role as Role] || color])) as MaterialYouColorSet
}

/**
 * Builds a new theme and leaves the given one untouched. The phone's colours come after the
 * theme's own properties and so win over them, while properties that no role names keep their
 * values. The last two append an alpha byte, which needs six-digit colours: a scrim of `#000000`
 * becomes `#000000CC`, about 80% opaque.
 */
function colouredTheme(theme: Theme, colors: MaterialYouColorSet): Theme {
  return {
    ...theme,
    id: `${theme.id}-material-you`,
    name: `${theme.name} (Material You)`,
    props: {
      ...theme.props,
      ...Object.fromEntries(Object.entries(propertiesByRole).flatMap(([role, properties]) =>
        properties.map(property => [property, colors[role as Role]]))),
      modalBg: `${colors.scrim}CC`,
      acrylicBg: `${colors.surface}F0`,
    },
  }
}
