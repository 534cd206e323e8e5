import type { RgbaColor } from 'colord'
import type { CompiledTheme, Theme } from '@/core/theme/theme'
import { colord, extend } from 'colord'
import colourNames from 'colord/plugins/names'

extend([colourNames])

const black: RgbaColor = { r: 0, g: 0, b: 0, a: 1 }
const clamp = (part: number) => Math.min(1, Math.max(0, part))

type ColourFunction = (colour: RgbaColor, argument: number) => RgbaColor

const functions: Record<string, ColourFunction> = {
  darken: (colour, argument) => changeHsl(colour, ({ h, s, l }) => ({ h, s, l: clamp(l - argument / 100) })),
  lighten: (colour, argument) => changeHsl(colour, ({ h, s, l }) => ({ h, s, l: clamp(l + argument / 100) })),
  saturate: (colour, argument) => changeHsl(colour, ({ h, s, l }) => ({ h, s: clamp(s + argument / 100), l })),
  hue: (colour, argument) => changeHsl(colour, ({ h, s, l }) => ({ h: (((h + argument) % 360) + 360) % 360, s, l })),
  alpha: (colour, argument) => ({ ...colour, a: argument < 0 || argument > 1 ? 1 : argument }),
}

/**
 * Turns a theme's properties into CSS texts. A property is one of
 * - `"text`: CSS text as it stands,
 * - `@name`: the colour of another property, `$name`: of a constant, which is a property that gets no text of its own,
 * - `:function<number<operand`: a changed colour, such as `:lighten<3<@bg`,
 * - a CSS colour.
 *
 * Themes come from strangers: whatever can't be understood is black, and nothing makes this fail or hang.
 */
export function compileTheme({ props }: Pick<Theme, 'props'>): CompiledTheme {
  return Object.fromEntries(
    Object.entries(props)
      .filter(([name]) => !name.startsWith('$'))
      .map(([name, value]) => [name, typeof value === 'string' && value.startsWith('"') ? value.slice(1).trimStart() : rgbText(evaluate(value, props))]),
  )
}

function evaluate(expression: unknown, props: Theme['props']): RgbaColor {
  const changes: ((colour: RgbaColor) => RgbaColor)[] = []
  const followed = new Set<string>()
  let rest = expression
  // Functions and references only ever lead to one operand, so a loop walks them, however long the chain.
  while (typeof rest === 'string' && /^[@$:]/.test(rest)) {
    if (rest.startsWith(':')) {
      const nameEnd = rest.indexOf('<')
      const argumentEnd = rest.indexOf('<', nameEnd + 1)
      const name = rest.slice(1, nameEnd)
      const argument = Number.parseFloat(rest.slice(nameEnd + 1, argumentEnd))
      if (nameEnd < 0 || argumentEnd < 0 || !Object.hasOwn(functions, name) || Number.isNaN(argument)) {
        rest = undefined
        break
      }
      changes.push(colour => functions[name]!(colour, argument))
      rest = rest.slice(argumentEnd + 1)
    }
    else {
      const name: string = rest.startsWith('@') ? rest.slice(1) : rest
      rest = Object.hasOwn(props, name) && !followed.has(name) ? props[name] : undefined
      followed.add(name)
    }
  }
  return changes.reduceRight((colour, change) => change(colour), parseColour(rest))
}

function parseColour(text: unknown): RgbaColor {
  const colour = typeof text === 'string' ? colord(text) : undefined
  return colour?.isValid() ? colour.rgba : black
}

function rgbText({ r, g, b, a }: RgbaColor) {
  const channels = [r, g, b].map(Math.round).join(', ')
  return a === 1 ? `rgb(${channels})` : `rgba(${channels}, ${Math.round(a * 100) / 100})`
}

interface Hsl { h: number, s: number, l: number }

/** The colour library rounds its HSL values, which shows in colours that are changed several times. */
function changeHsl({ r, g, b, a }: RgbaColor, change: (hsl: Hsl) => Hsl): RgbaColor {
  const { h, s, l } = change(toHsl(r / 255, g / 255, b / 255))
  const channel = (offset: number) => {
    const k = (offset + h / 30) % 12
    return 255 * (l - s * Math.min(l, 1 - l) * Math.max(-1, Math.min(k - 3, 9 - k, 1)))
  }
  return { r: channel(0), g: channel(8), b: channel(4), a }
}

function toHsl(r: number, g: number, b: number): Hsl {
  const max = Math.max(r, g, b)
  const range = max - Math.min(r, g, b)
  const l = max - range / 2
  if (range === 0)
    return { h: 0, s: 0, l }
  const sector = max === r ? (g - b) / range : max === g ? (b - r) / range + 2 : (r - g) / range + 4
  return { h: (sector * 60 + 360) % 360, s: range / (1 - Math.abs(2 * l - 1)), l }
}
