import type { Place } from './place'
import { $i } from '../account/account'
import { readStored } from '../storage'

/** A list that can stand there again after a reload. */
interface KeptList {
  name: string
  /** What it shows around one of its rows; nothing for a row of another list. */
  itemsAround: (row: Element) => readonly unknown[] | undefined
}

interface KeptPlace {
  top: number
  /** those in sight */
  rows: { key: string, top: number }[]
  list: string
  items: readonly unknown[]
}

// Each tab of the browser has its own storage, which also outlasts a tab that was put to sleep.
const storedKey = `seenRows:${$i?.id}`
const lists = new Set<KeptList>()
/** A tab may store a few megabytes, and a long list takes some hundred kilobytes. */
const mostPlaces = 8
let kept: Record<string, KeptPlace> = {}

/** Where the pages of this tab were left before the client was loaded anew, by history key. */
export function readPlaces(): Map<string, Place> {
  try {
    // Who comes anew has none, and doesn't wait for the storage.
    if (history.state)
      kept = JSON.parse(sessionStorage.getItem(storedKey) ?? '{}')
  }
  catch {}
  const find = (key: string) => document.querySelector(`[data-row="${CSS.escape(key)}"]`) ?? undefined
  return new Map(Object.entries(kept).map(([entry, { top, rows }]) =>
    [entry, { top, rows: rows.map(({ key, top }) => ({ element: { deref: () => find(key) }, top })) }]))
}

function keptPlace({ top, rows }: Place): KeptPlace | undefined {
  // Where nobody has been since the last load, what was stored then holds: by its key, a row of another list could be found.
  const seen = rows.flatMap(({ element, top }) => {
    const row = element instanceof WeakRef && element.deref() as HTMLElement | undefined
    return row ? { row, top } : []
  })
  for (const { name, itemsAround } of seen.length ? lists : []) {
    const items = itemsAround(seen[0]!.row)
    if (items)
      return { top, rows: seen.map(({ row, top }) => ({ key: row.dataset.row!, top })), list: name, items }
  }
}

/** To be given with the last one left at the end. */
export function storePlaces(places: ReadonlyMap<string, Place>): void {
  const before = kept
  kept = {}
  for (const [key, place] of [...places].filter(([, { top }]) => top).slice(-mostPlaces)) {
    const present = keptPlace(place) ?? before[key]
    if (present)
      kept[key] = present
  }
  try {
    // Whoever has signed out leaves nothing behind.
    if (readStored('account')?.id === $i?.id)
      return sessionStorage.setItem(storedKey, JSON.stringify(kept))
  }
  catch {}
  sessionStorage.removeItem(storedKey)
}

/** Gives the function that ends it. */
export function keepWithPlace(list: KeptList): () => void {
  lists.add(list)
  return () => void lists.delete(list)
}

const taken = new Set<string>()

/** What a list showed when the page of this history key was left. Only once: whoever begins the list anew wants the present. */
export function takeKeptItems(key: string, list: string): readonly unknown[] | undefined {
  if (kept[key]?.list !== list || taken.has(key))
    return
  taken.add(key)
  return kept[key].items
}
