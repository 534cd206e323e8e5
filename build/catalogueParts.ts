import type { Plugin } from 'vite'
import { readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { transformWithOxc } from 'vite'

export interface Texts { [key: string]: string | Texts }

/** Sections that only some pages read. They are large, and the first screen goes without them. */
const further = ['_2fa', '_auth', '_charts', '_instanceCharts', '_messaging', '_pages', '_permissions', '_preferencesBackups', '_sensitiveMediaDetection', '_stream']

const query = /\?(start|further)$/

/**
 * Serves `./de?start`: what German says itself, and English in its gaps. So a start fetches one catalogue, whichever it is.
 * `./de?further` are the sections that come with further pages.
 */
export function catalogueParts(): Plugin {
  return {
    name: 'catalogue-parts',
    async load(id) {
      const [suffix, part] = id.match(query) ?? []
      if (!suffix)
        return
      const file = id.slice(0, -suffix.length)
      const english = join(dirname(file), 'en-US.ts')
      this.addWatchFile(file)
      this.addWatchFile(english)
      const texts = Object.entries(layOver(await textsIn(english), await textsIn(file)))
        .filter(([key]) => further.includes(key) === (part === 'further'))
      // Browsers read two thousand texts three times as fast from JSON as from a script.
      return `export default JSON.parse(${JSON.stringify(JSON.stringify(Object.fromEntries(texts)))})`
    },
  }
}

/** A catalogue imports nothing but types, so it can run as it stands. */
async function textsIn(file: string): Promise<Texts> {
  const { code } = await transformWithOxc(await readFile(file, 'utf8'), file)
  const { default: texts } = await import(`data:text/javascript,${encodeURIComponent(code)}`)
  return texts
}

/** The upper texts over the lower ones, in the order of these: some selects list a whole section. */
export function layOver(lower: Texts, upper: Texts = {}): Texts {
  return Object.fromEntries(Object.entries(lower).map(([key, text]) =>
    [key, typeof text === 'string' ? upper[key] ?? text : layOver(text, upper[key] as Texts)]))
}
