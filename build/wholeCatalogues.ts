import type { Plugin } from 'vite'
import { readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { transformWithOxc } from 'vite'

export interface Texts { [key: string]: string | Texts }

const query = '?whole'

/** Serves `./de?whole`: what German says itself, and English in its gaps. So a start fetches one catalogue, whichever it is. */
export function wholeCatalogues(): Plugin {
  return {
    name: 'whole-catalogues',
    async load(id) {
      if (!id.endsWith(query))
        return
      const file = id.slice(0, -query.length)
      const english = join(dirname(file), 'en-US.ts')
      this.addWatchFile(file)
      this.addWatchFile(english)
      const texts = JSON.stringify(layOver(await textsIn(english), await textsIn(file)))
      // Browsers read two thousand texts three times as fast from JSON as from a script.
      return `export default JSON.parse(${JSON.stringify(texts)})`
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
