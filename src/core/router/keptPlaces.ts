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
  left?: number
  tabs?: string
  /** those in sight */
  rows: { key: string, top: number }[]
  list?: string
  items?: readonly unknown[]
}

interface KeptPlaces {
  /** none where a visitor has read, who may have signed in since */
  reader?: string
  places: Record<string, KeptPlace>
}

// Each tab of the browser has its own storage, which also outlasts a tab that was put to sleep.
const storedKey = 'places'
const lists = new Set<KeptList>()
/** A tab may store a few megabytes, and a long list takes some hundred kilobytes. */
const mostPlaces = 8
let kept: Record<string, KeptPlace> = {}
/** By a row's key, that of another list could be found: where nobody has been since, what was stored still holds. */
const unseen = new WeakMap<Place, KeptPlace>()

/** Where the pages of this tab were left before the client was loaded anew, by history key. */
export function readPlaces(): Map<string, Place> {
  try {
    // Who comes anew has none, and doesn't wait for the storage.
    const { reader, places }: KeptPlaces = history.state ? JSON.parse(sessionStorage.getItem(storedKey)!) : {}
    if (!reader || reader === $i?.id)
      kept = places ?? {}
  }
  catch {}
  const find = (key: string) => document.querySelector(`[data-row="${CSS.escape(key)}"]`) ?? undefined
  return new Map(Object.entries(kept).map(([entry, present]) => {
    const place = { ...present, rows: present.rows.map(({ key, top }) => ({ element: { deref: () => find(key) }, top })) }
    unseen.set(place, present)
    return [entry, place]
  }))
}

function keptPlace({ top, left, tabs, rows }: Place): KeptPlace {
  const seen = rows.flatMap(({ element, top }) => {
    const row = element.deref() as HTMLElement | undefined
    return row ? { row, top } : []
  })
  const place = { top, left, tabs, rows: seen.map(({ row, top }) => ({ key: row.dataset.row!, top })) }
  for (const { name, itemsAround } of seen.length ? lists : []) {
    const items = itemsAround(seen[0]!.row)
    if (items)
      return { ...place, list: name, items }
  }
  return place
}

/** To be given with the last one left at the end. */
export function storePlaces(all: ReadonlyMap<string, Place>): void {
  const latest = [...all].filter(([, { top, left }]) => top || left).slice(-mostPlaces)
  kept = Object.fromEntries(latest.map(([key, place]) => [key, unseen.get(place) ?? keptPlace(place)]))
  try {
    // Whoever has signed out leaves nothing behind.
    if (!$i || readStored('account')?.id === $i.id)
      return sessionStorage.setItem(storedKey, JSON.stringify({ reader: $i?.id, places: kept } satisfies KeptPlaces))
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
