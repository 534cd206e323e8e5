/*
 * Offers colours for a theme and makes new drafts from the choices. Each function that changes a
 * draft returns a copy and leaves the given draft as it was, so the result has to be taken over by
 * the caller. A draft's `base` decides which variant of a text colour fits, which is why a change
 * of background may change the text as well.
 */
import type { Theme, ThemeDraft } from '@/core/theme/theme'
import { darkBaseTheme, lightBaseTheme } from '@/core/theme/baseThemes'
import { compileTheme } from './compileTheme'

interface Background {
  kind: Theme['base']
  color: string
  /** what its button shows: stronger than the background itself */
  preview: string
}

export const backgrounds: Background[] = [
  { kind: 'light', color: '#f5f5f5', preview: '#f5f5f5' },
  { kind: 'light', color: '#f0eee9', preview: '#f3e2b9' },
  { kind: 'light', color: '#e9eff0', preview: '#bfe3e8' },
  { kind: 'light', color: '#f0e9ee', preview: '#f1d1e8' },
  { kind: 'light', color: '#dce2e0', preview: '#a4dccc' },
  { kind: 'light', color: '#e2e0dc', preview: '#d8c7a5' },
  { kind: 'light', color: '#d5dbe0', preview: '#b0cae0' },
  { kind: 'light', color: '#dad5d5', preview: '#d6afaf' },
  { kind: 'dark', color: '#2b2b2b', preview: '#444444' },
  { kind: 'dark', color: '#362e29', preview: '#735c4d' },
  { kind: 'dark', color: '#303629', preview: '#506d2f' },
  { kind: 'dark', color: '#293436', preview: '#258192' },
  { kind: 'dark', color: '#2e2936', preview: '#504069' },
  { kind: 'dark', color: '#252722', preview: '#3c462f' },
  { kind: 'dark', color: '#212525', preview: '#303e3e' },
  { kind: 'dark', color: '#191919', preview: '#272727' },
]

export const accents = ['#e36749', '#f29924', '#98c934', '#34c9a9', '#34a1c9', '#606df7', '#8d34c9', '#e84d83']

/**
 * One choice in two variants, for light and for dark backgrounds. `preview` is missing where there
 * is no tint to show.
 */
interface TextColor {
  name: string
  light: string
  dark: string
  preview?: string
}

export const textColors: TextColor[] = [
  { name: 'none', light: '#5f5f5f', dark: '#dadada' },
  { name: 'red', light: '#7f6666', dark: '#e4d1d1', preview: '#ca4343' },
  { name: 'yellow', light: '#736955', dark: '#e0d5c0', preview: '#d49923' },
  { name: 'green', light: '#586d5b', dark: '#d1e4d4', preview: '#4cbd5c' },
  { name: 'cyan', light: '#5d7475', dark: '#d1e3e4', preview: '#2abdc3' },
  { name: 'blue', light: '#676880', dark: '#d1d2e4', preview: '#7275d8' },
  { name: 'pink', light: '#84667d', dark: '#e4d1e0', preview: '#b12390' },
]

/**
 * Copies the properties, so that changing the draft's own can't alter the shared base theme.
 */
export const newDraft = (): ThemeDraft => ({ base: 'light', props: { ...lightBaseTheme.props } })

/**
 * Given properties win over those of the draft; the rest stay.
 */
const withProps = (draft: ThemeDraft, props: Theme['props']): ThemeDraft => ({ ...draft, props: { ...draft.props, ...props } })

export const withAccent = (draft: ThemeDraft, accent: string) => withProps(draft, { accent })

export const withTextColor = (draft: ThemeDraft, textColor: TextColor) => withProps(draft, { fg: textColor[draft.base] })

/** Accent and text stay what they are, but the text keeps being readable on the new background. */
export function withBackground(draft: ThemeDraft, { kind, color }: Background): ThemeDraft {
  // Taken from the old draft, before the properties of another base theme can cover them.
  const { accent, fg } = draft.props
  const baseProps = (kind === 'dark' ? darkBaseTheme : lightBaseTheme).props
  // Within the same kind only `bg` changes. From light to dark or back, the new base theme's
  // properties replace the draft's, except for accent and text; those that the base theme doesn't
  // have stay.
  const changed = withProps({ ...draft, base: kind }, {
    ...kind === draft.base ? {} : { ...baseProps, accent: accent ?? baseProps.accent, fg: fg ?? baseProps.fg },
    bg: color,
  })
  // Looks at both variants, whichever the draft has: '#7f6666' is the light 'red', so on a dark
  // background it becomes '#e4d1d1'. A text colour that isn't in the list is kept as it is.
  const textColor = textColors.find(candidate => isSameColor(candidate.light, fg) || isSameColor(candidate.dark, fg))
  return textColor ? withTextColor(changed, textColor) : changed
}

/**
 * Compares compiled colours, so that different spellings match, such as '#fff' and 'rgb(255, 255,
 * 255)'. A missing colour compiles to black, which is none of the text colours above.
 */
function isSameColor(a: string, b: string | undefined) {
  const colors = compileTheme({ props: { a, b: b ?? '' } })
  return colors.a === colors.b
}
