import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'

const resolve = createRequire(import.meta.url).resolve

/** Classes that change how an icon stands, beside the one that names its glyph. */
export const iconSizes = {
  'ph-xs': 'font-size:.75em',
  'ph-sm': 'font-size:.875em',
  'ph-lg': 'font-size:1.3333em;vertical-align:-.225em',
  'ph-xl': 'font-size:1.5em;vertical-align:-.25em',
  'ph-2x': 'font-size:2em',
  'ph-3x': 'font-size:3em',
  'ph-4x': 'font-size:4em',
  'ph-5x': 'font-size:5em',
  'ph-fw': 'width:1.25em;justify-content:center;text-align:center',
}

/** The two icon fonts: file, and code point by class name. Of the first only the bold weight is ours. */
export const fonts = {
  ph: {
    family: 'Phosphor',
    file: resolve('@phosphor-icons/web/bold/Phosphor-Bold.woff2'),
    glyphs: once(() => new Map(
      [...readFileSync(resolve('@phosphor-icons/web/bold/style.css'), 'utf8')
        .matchAll(/\.ph-bold\.ph-([\w-]+):before \{\s*content: "\\(\w+)"/g)]
        .map(([, name, code]) => [`ph-${name}-bold`, Number.parseInt(code, 16)]),
    )),
  },
  ti: {
    family: 'Tabler',
    file: resolve('@tabler/icons-webfont/dist/fonts/tabler-icons.woff2'),
    glyphs: once(() => new Map(
      [...readFileSync(resolve('@tabler/icons-webfont/dist/tabler-icons.css'), 'utf8')
        .matchAll(/\.(ti-[\w-]+):before \{\s*content: "\\(\w+)"/g)]
        .map(([, name, code]) => [name, Number.parseInt(code, 16)]),
    )),
  },
}

/** The icon classes that stand in a source text, with their places. */
export function iconsIn(text) {
  return [...text.matchAll(/(?<![\w-])(ph|ti)-\w+(?:-\w+)*(?![\w-])/g)]
    .filter(([name]) => !(name in iconSizes))
    .map(({ 0: name, 1: font, index }) => ({ name, font, index }))
}

/** What is wrong with an icon's name, if anything. */
export function iconProblem({ name, font }) {
  const { family, glyphs } = fonts[font]
  if (glyphs().has(name))
    return
  const words = name.split('-').slice(1).filter(word => word !== 'bold')
  const near = [...glyphs().keys()].filter(other => words.some(word => other.split('-').includes(word))).slice(0, 8)
  return `The icon font ${family} has no "${name}"${near.length ? `. Near: ${near.join(', ')}` : ''}`
}

function once(read) {
  let value
  return () => value ??= read()
}
