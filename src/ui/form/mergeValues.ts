import { isRecord } from '@/core/isRecord'
import { isSameValue } from './conversions'

const entriesOf = (value: unknown): unknown[] => Array.isArray(value) ? value : String(value ?? '').split('\n').filter(line => line.trim())
const identityOf = (entry: unknown) => isRecord(entry) ? entry.id ?? JSON.stringify(entry) : entry
// Servers like to cut blanks off.
const isSame = (one: unknown, other: unknown) => isSameValue(one, other) || (typeof one === 'string' && typeof other === 'string' && one.trim() === other.trim())

/**
 * What a field holds when two people have changed it since it was `before`. A list, or a text with an entry in each line,
 * takes up the changes of both. Nothing when both have changed the same: only people can tell whose they want.
 */
export function mergeValues(before: unknown, mine: unknown, theirs: unknown, isList = false): { value: unknown } | undefined {
  if (isSame(before, theirs))
    return { value: mine }
  if (isSame(before, mine) || isSame(mine, theirs))
    return { value: theirs }
  if (!isList)
    return undefined
  const [old, own, others] = [before, mine, theirs].map(value => new Set(entriesOf(value).map(identityOf)))
  const kept = entriesOf(theirs).filter(entry => own!.has(identityOf(entry)) || !old!.has(identityOf(entry)))
  const added = entriesOf(mine).filter(entry => !old!.has(identityOf(entry)) && !others!.has(identityOf(entry)))
  const all = [...kept, ...added]
  return { value: Array.isArray(theirs) ? all : all.join('\n') }
}
