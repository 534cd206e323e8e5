/*
 * Collects the icon names in the sources, cuts each icon font down to them and writes one style
 * sheet, whose path stands in for the virtual import. Resolving that import reads the whole source
 * folder and fills a map of names by file. Later changes renew one entry of it, and the sheet is
 * put together again only if that entry changed.
 */
import type { Plugin } from 'vite'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import subsetFont from 'subset-font'
import { fonts, iconProblem, iconsIn, iconSizes } from './iconNames.mjs'

type Font = keyof typeof fonts

const styleSheet = 'virtual:icon-fonts.css'
const folder = '.cache/icons'
const isSource = (file: string) => /\.(?:vue|ts|css)$/.test(file) && !file.endsWith('.test.ts')

/**
 * Serves `virtual:icon-fonts.css`: the icon fonts, cut down to the glyphs whose class names stand in `src/`.
 * The full ones are a hundred times as large.
 */
export function iconFonts(): Plugin {
  const namesByFile = new Map<string, string[]>()
  let root = ''
  let building = false

  async function write() {
    // Sorted and without doubles, so the order in which files are read changes neither the sheet
    // nor the names of the font files.
    const icons = [...new Set([...namesByFile.values()].flat())].sort()
    const file = join(root, folder, 'icons.css')
    const css = (await Promise.all((Object.keys(fonts) as Font[]).map(font =>
      fontCss(font, icons.filter(name => name.startsWith(`${font}-`)), join(root, folder))))).join('\n')
    // An unchanged file stays untouched: in development each write reloads the page's styles.
    if (!existsSync(file) || readFileSync(file, 'utf8') !== css)
      writeFileSync(file, css)
    return file
  }

  // Renews a file's entry and tells whether it changed. Names without a glyph are reported and
  // left out, as fontCss takes a glyph for granted.
  function read(file: string, report: (message: string) => void) {
    const icons = iconsIn(readFileSync(file, 'utf8'))
    const problems = icons.map(iconProblem)
    for (const problem of new Set(problems)) {
      if (problem)
        report(`${file.slice(root.length + 1)}: ${problem}`)
    }
    const known = icons.filter((_, index) => !problems[index]).map(({ name }) => name)
    const changed = known.join() !== (namesByFile.get(file) ?? []).join()
    namesByFile.set(file, known)
    return changed
  }

  return {
    name: 'icon-fonts',
    configResolved(config) {
      root = config.root
      building = config.command === 'build'
    },
    async resolveId(id) {
      if (id !== styleSheet)
        return
      mkdirSync(join(root, folder), { recursive: true })
      const problems: string[] = []
      for (const entry of readdirSync(join(root, 'src'), { recursive: true, withFileTypes: true })) {
        if (entry.isFile() && isSource(entry.name))
          read(join(entry.parentPath, entry.name), problem => problems.push(problem))
      }
      // A build stops here, before the sheet is written; in development the page goes on without
      // the missing icons.
      if (problems.length && building)
        this.error(problems.join('\n'))
      problems.forEach(problem => this.warn(problem))
      return write()
    },
    async hotUpdate({ file, type }) {
      // The map is empty until the style sheet has first been resolved. The call that reads comes
      // last, as it also alters the map.
      if (type !== 'delete' && namesByFile.size && file.startsWith(join(root, 'src')) && isSource(file)
        && read(file, problem => this.warn(problem))) {
        await write()
      }
    },
  }
}

async function fontCss(font: Font, names: string[], target: string) {
  const { family, file, glyphs } = fonts[font]
  if (!names.length)
    return ''
  // In the order of the names: the last rules pair the two by index.
  const codes = names.map(name => glyphs().get(name)!)
  // Other icons give another file name, so a font already in the folder can be used again as it
  // is.
  const hash = createHash('sha256').update(`${family} ${file} ${codes}`).digest('hex').slice(0, 8)
  const subset = `${font}-${hash}.woff2`
  if (!existsSync(join(target, subset))) {
    writeFileSync(join(target, subset), await subsetFont(readFileSync(file), String.fromCodePoint(...codes), {
      targetFormat: 'woff2',
      noLayoutClosure: true,
    }))
  }
  // Finds the prefix only at the start of a class name: ph- counts in "big ph-x-bold" but not in
  // "graph-x".
  const icon = `i:is([class^="${font}-"],[class*=" ${font}-"])`
  return [
    `@font-face{font-family:"${family}";src:url("./${subset}") format("woff2");font-display:block}`,
    `${icon}{display:inline-flex;font-style:normal}`,
    // The middle of an icon stands at the middle of the capitals beside it.
    `:where(${icon}){vertical-align:-.125em}`,
    `${icon}::before{content:var(--glyph);font:normal 1em/1 "${family}";flex-shrink:0;text-transform:none;-webkit-font-smoothing:antialiased;-moz-osx-font-smoothing:grayscale}`,
    // The glyphs are no text: screen readers must not read them out.
    `@supports (content:"a"/""){${icon}::before{content:var(--glyph)/""}}`,
    ...Object.entries(iconSizes).filter(([name]) => name.startsWith(font)).map(([name, style]) => `.${name}{${style}}`),
    ...names.map((name, index) => `.${name}{--glyph:"\\${codes[index].toString(16)}"}`),
  ].join('\n')
}
