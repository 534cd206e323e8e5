import type { ThemeDraft } from '@/core/theme/theme'
import { globalEvents } from '@/core/events'
import { writeStored } from '@/core/storage'
import { $store } from '@/core/stores/preferences'
import { asksBeyondOwnFiles } from '@/core/text/cssUrl'
import { darkBaseTheme, lightBaseTheme } from '@/core/theme/baseThemes'
import { compileTheme } from './compileTheme'
import { isThemeDraft } from './validateTheme'

const fadeTime = 1000
let fadeTimer: ReturnType<typeof setTimeout> | undefined

/** The client mixes these colours itself, unless a theme sets them. */
const mixedColours = [
  ...['divider', 'inputBorder', 'inputBorderHover', 'fgTransparentWeak', 'buttonBg', 'buttonHoverBg'],
  ...['scrollbarHandle', 'scrollbarHandleHover', 'navHoverFg', 'cwBg', 'cwFg', 'cwHoverBg'],
]

/** Colours the whole client. `persist` off shows the theme for now only: the next start doesn't know of it. */
export function applyTheme(theme: ThemeDraft, persist = true) {
  const root = document.documentElement
  clearTimeout(fadeTimer)
  root.classList.add('_themeChanging_')
  fadeTimer = setTimeout(() => root.classList.remove('_themeChanging_'), fadeTime)

  // A theme comes out of storage before anything is on screen: a broken one must not keep the client from starting.
  const { base, props } = isThemeDraft(theme) ? theme : $store.state.darkMode ? darkBaseTheme : lightBaseTheme
  const baseTheme = base === 'dark' ? darkBaseTheme : lightBaseTheme
  const colours = compileTheme({ props: { ...baseTheme.props, ...withoutOutsidePictures(props) } })
  // Most themes repeat what the base theme says.
  const isOwn = (name: string) => props[name] !== undefined && props[name] !== baseTheme.props[name]
  const own = Object.fromEntries(mixedColours.map(name => [`own-${name}`, isOwn(name) ? colours[name]! : 'initial']))
  const compiled = { ...colours, ...own }

  document.head.querySelector('meta[name="theme-color"]')?.setAttribute('content', compiled.htmlThemeColor!)
  for (const [name, value] of Object.entries(compiled))
    root.style.setProperty(`--${name}`, value)
  root.style.colorScheme = base

  if (persist) {
    writeStored('theme', compiled)
    writeStored('colorSchema', base)
  }
  globalEvents.emit('themeChanged')
}

/** Themes come from strangers, who would learn from a picture of theirs who uses the client, and when. */
function withoutOutsidePictures(props: ThemeDraft['props']): ThemeDraft['props'] {
  return Object.fromEntries(Object.entries(props).filter(([, value]) => !asksBeyondOwnFiles(String(value))))
}
