/** What the app keeps with an entry of the browser's history. */
interface Entry {
  /** that of the page */
  key?: string
  /** how many entries of the same page lie below it, each for something that lay above the page */
  depth?: number
}

interface Layer {
  /** Gives `false` when it stays for now. */
  close: () => boolean | void
  /** the browser's own name of the entry under that of the layer, where it tells */
  entryBelow?: string
}

/** What lies above the page, the lowest first. */
const layers: Layer[] = []
let entry: Entry = history.state ?? {}
let onceBelow: (() => void) | undefined

const depthOf = ({ depth = 0 }: Entry) => depth

/** Writes the entry of a page. One that a layer has left behind is used again. */
export function writeEntry(way: 'push' | 'replace', key: string, path: string): void {
  const isNew = way === 'push' && !depthOf(entry)
  entry = way === 'push' ? { key } : { key, depth: entry.depth }
  history[isNew ? 'pushState' : 'replaceState'](entry, '', path)
}

/** While something lies above the page, Back closes that and leaves the page alone. To be called when it has gone. */
export function layOverPage(close: Layer['close']): () => void {
  const layer: Layer = { close }
  layers.push(layer)
  if (layers.length > depthOf(entry)) {
    entry = { ...entry, depth: layers.length }
    history.pushState(entry, '')
  }
  const present = globalThis.navigation?.currentEntry
  layer.entryBelow = present ? navigation.entries()[present.index - 1]?.key : undefined
  return () => void layers.splice(layers.indexOf(layer), 1)
}

export const hasLayers = () => layers.length > 0

/** Tells whether a step in the history was one within the page. */
export function takeStep(state: Entry | null): boolean {
  const before = entry
  entry = state ?? {}
  if (entry.key !== before.key || depthOf(entry) === depthOf(before))
    return false
  if (onceBelow) {
    onceBelow()
    onceBelow = undefined
  }
  else if (depthOf(entry) < depthOf(before)) {
    const layer = layers.at(-1)
    // Whatever lay here was closed in another way: people mean the page before.
    if (!layer) {
      history.go(-1 - depthOf(entry))
    }
    else if (layer.close() === false) {
      entry = before
      history.pushState(entry, '')
    }
  }
  return true
}

/** Steps back to where a layer was opened, over entries that a frame in it may have made. Resolves there. */
export function stepBelow(close: () => void): Promise<void> {
  const layer = layers.find(layer => layer.close === close)
  if (!layer)
    return Promise.resolve()
  return new Promise((resolve) => {
    onceBelow = resolve
    if (layer.entryBelow)
      navigation.traverseTo(layer.entryBelow)
    else
      history.back()
  })
}

/** Steps back over what closed layers have left in the history, so that the page's own entry can be replaced. Resolves there. */
export function stepToPage(): Promise<void> {
  if (layers.length || !depthOf(entry))
    return Promise.resolve()
  return new Promise((resolve) => {
    onceBelow = resolve
    history.go(-depthOf(entry))
  })
}

/** Whether Back has nothing left to do in the app. */
export function isAtStart(): boolean {
  return !layers.length && globalThis.navigation?.currentEntry?.index === depthOf(entry)
}
