/*
 * Applies themes and reads back what they leave on the root element and in storage. The root keeps
 * its variables from one test to the next, so each test looks at values that its own call has to
 * write.
 */
import type { Theme } from '@/core/theme/theme'
import { afterEach, expect, it, vi } from 'vitest'
import { globalEvents } from '@/core/events'
import { $store } from '@/core/stores/preferences'
import { lightBaseTheme } from '@/core/theme/baseThemes'
import { applyTheme } from './applyTheme'
import { builtinThemes } from './builtinThemes'

const variable = (name: string) => document.documentElement.style.getPropertyValue(`--${name}`)
const ice = builtinThemes.find(({ name }) => name === 'Ice Dark')!

// The stored theme has to go, as a later test expects to find none.
afterEach(() => {
  vi.useRealTimers()
  localStorage.clear()
})

it('derives what a theme leaves out from what it sets', () => {
  const changed = vi.fn()
  globalEvents.once('themeChanged', changed)

  applyTheme(ice)

  expect(variable('bg')).toBe('rgb(33, 37, 38)')
  expect(variable('panel')).toBe('rgb(40, 45, 46)')
  expect(variable('focus')).toBe('rgba(71, 191, 232, 0.3)')
  expect(document.documentElement.style.colorScheme).toBe('dark')
  expect(JSON.parse(localStorage.getItem('theme')!)).toMatchObject({ panel: 'rgb(40, 45, 46)' })
  expect(localStorage.getItem('colorSchema')).toBe('dark')
  expect(changed).toHaveBeenCalledOnce()
})

it('tells what a theme sets itself from what it repeats of the base theme', () => {
  // Leaves `divider` out altogether, while the other properties repeat the base theme. Neither
  // counts as the theme's own; only the changed `inputBorder` does.
  const { divider, ...others } = lightBaseTheme.props
  applyTheme({ base: 'light', props: { ...others, inputBorder: '#123456' } })
  expect([variable('own-inputBorder'), variable('own-cwBg'), variable('own-divider')]).toEqual(['rgb(18, 52, 86)', 'initial', 'initial'])
  // The earlier colour is still on the root, so it has to be overwritten with 'initial'; merely
  // leaving it out would keep it.
  applyTheme(lightBaseTheme)
  expect(variable('own-inputBorder')).toBe('initial')
})

it('only shows a theme that is tried out', () => {
  applyTheme(ice, false)
  expect(variable('bg')).toBe('rgb(33, 37, 38)')
  expect(localStorage.getItem('theme')).toBeNull()
})

it('marks the change until a second after the last one', () => {
  vi.useFakeTimers()
  const { classList } = document.documentElement
  applyTheme(ice)
  // The second change comes at 600 and starts the second anew: the mark stays until 1600, though
  // the first timer alone would have removed it at 1000.
  vi.advanceTimersByTime(600)
  applyTheme(ice)
  vi.advanceTimersByTime(999)
  expect(classList.contains('_themeChanging_')).toBe(true)
  vi.advanceTimersByTime(1)
  expect(classList.contains('_themeChanging_')).toBe(false)
})

it.each([null, 'text', {}, { base: 'Dark', props: {} }, { base: 'dark', props: null }])('shows the base theme in place of %j', (broken) => {
  // Decides which base theme steps in: with dark mode off it is the light one, whose background is
  // expected below.
  $store.set('darkMode', false)
  applyTheme(broken as unknown as Theme)
  expect(variable('bg')).toBe('rgb(245, 245, 245)')
})

// Only the property with the outside address falls back to the base theme; the background beside
// it is kept.
it('asks no other host for a theme\'s pictures', () => {
  applyTheme({ base: 'dark', props: { bg: '#123456', panelBorder: '"url(https://elsewhere.example/spy) 1px' } })
  expect([variable('bg'), variable('panelBorder')]).toEqual(['rgb(18, 52, 86)', 'solid 1px var(--divider)'])
})
