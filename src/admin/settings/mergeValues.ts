/** An emptied field is like one that never held anything. */
export const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')

/**
 * What a field holds when two people have changed it since it was `before`. What somebody has typed here goes first, but
 * a list, with an entry in each line, takes up the changes of both.
 */
export function mergeValues(before: unknown, mine: unknown, theirs: unknown, isList = false): unknown {
  if (isSame(before, mine))
    return theirs
  if (!isList || isSame(before, theirs))
    return mine
  const [old, own, others] = [before, mine, theirs].map(value => new Set(String(value ?? '').split('\n')))
  const kept = [...others!].filter(line => own!.has(line) || !old!.has(line))
  const added = [...own!].filter(line => !old!.has(line) && !others!.has(line))
  return [...kept, ...added].join('\n')
}
