import { isRecord } from '@/core/isRecord'
import { isSameValue } from './conversions'

const entriesOf = (value: unknown): unknown[] => Array.isArray(value) ? value : String(value ?? '').split('\n').filter(line => line.trim())
const identityOf = (entry: unknown) => isRecord(entry) ? entry.id ?? JSON.stringify(entry) : entry
const identitiesIn = (value: unknown) => Array.isArray(value) ? value.map(identityOf) : identityOf(value)

/** Whether a value was sent as it's saved now. Servers like to cut blanks off, and don't tell as much of a file everywhere. */
export function isSent(sent: unknown, saved: unknown): boolean {
  return isSameValue(identitiesIn(sent), identitiesIn(saved)) || (typeof sent === 'string' && typeof saved === 'string' && sent.trim() === saved.trim())
}

/**
 * What a field holds when somebody else may have saved it, too. `own` are the versions that the server may have from here:
 * what `mine` was made from, and all that has gone out since. A list, or a text with an entry in each line, takes up the
 * changes of both. Nothing when both have changed the same: only people can tell whose they want.
 */
export function mergeValues(own: readonly unknown[], mine: unknown, theirs: unknown, isList = false): { value: unknown } | undefined {
  if (own.some(version => isSent(version, theirs)))
    return { value: mine }
  if (isSent(mine, theirs))
    return { value: theirs }
  if (!isList)
    return isSent(own[0], mine) ? { value: theirs } : undefined
  const [here, there, ...versions] = [mine, theirs, ...own].map(value => new Set(entriesOf(value).map(identityOf)))
  // What was sent from here and isn't wanted any more was taken out here; what each version had, others have taken out.
  const kept = entriesOf(theirs).filter(entry => here!.has(identityOf(entry)) || !versions.some(version => version.has(identityOf(entry))))
  const added = entriesOf(mine).filter(entry => !there!.has(identityOf(entry)) && !versions.every(version => version.has(identityOf(entry))))
  const all = [...kept, ...added]
  return { value: Array.isArray(theirs) ? all : all.join('\n') }
}
