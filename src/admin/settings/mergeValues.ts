import { isSameValue } from '@/ui/form/conversions'

/**
 * What a field holds when two people have changed it since it was `before`. What somebody has typed here goes first, but
 * a list, with an entry in each line, takes up the changes of both.
 */
export function mergeValues(before: unknown, mine: unknown, theirs: unknown, isList = false): unknown {
  if (isSameValue(before, mine))
    return theirs
  if (!isList || isSameValue(before, theirs))
    return mine
  const [old, own, others] = [before, mine, theirs].map(value => new Set(String(value ?? '').split('\n')))
  const kept = [...others!].filter(line => own!.has(line) || !old!.has(line))
  const added = [...own!].filter(line => !old!.has(line) && !others!.has(line))
  return [...kept, ...added].join('\n')
}
