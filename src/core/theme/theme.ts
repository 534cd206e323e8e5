/** A theme as it is stored and exchanged. What `props` may say is told in `compileTheme`. */
export interface Theme {
  id: string
  name: string
  author?: string
  desc?: string
  /** Which base theme supplies what `props` leaves out. */
  base: 'light' | 'dark'
  /** Sorts the theme into the light or the dark choices in place of `base`. */
  kind?: 'light' | 'dark'
  props: Record<string, string>
}

/** A theme in the making: it gets its names when it's saved. */
export type ThemeDraft = Pick<Theme, 'base' | 'props'> & Partial<Theme>

/** CSS texts by property name, ready to become the style variables `--<name>`. */
export type CompiledTheme = Record<string, string>
