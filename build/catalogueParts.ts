import type { Plugin } from 'vite'
import { readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { transformWithOxc } from 'vite'

export interface Texts { [key: string]: string | Texts }

/** What only some pages read: the first screen goes without it. */
const further = new RegExp(`^(?:${[
  '_2fa',
  '_aboutPruffo',
  '_antennaSources',
  '_auth',
  '_charts',
  '_exportOrImport',
  '_ffVisibility',
  '_instance',
  '_lastfm',
  '_menuDisplay',
  '_messaging',
  '_nsfw',
  '_pages',
  '_permissions',
  '_preferencesBackups',
  '_profile',
  '_registry',
  '_relayStatus',
  '_sensitiveMediaDetection',
  '_serverDisconnectedBehavior',
  '_sfx',
  '_statusbar',
  '_stream',
  '_tutorial',
  '_wordMute',
  'mux',
  'objectStorage\\w',
  'pruffstack',
  'smtp',
].join('|')})`)

const query = /\?(start|further)$/

/**
 * Serves `./de?start`: what German says itself, and English in its gaps. So a start fetches one catalogue, whichever it is.
 * `./de?further` is what comes with further pages.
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
        .filter(([key]) => further.test(key) === (part === 'further'))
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
