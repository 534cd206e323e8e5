/** An emptied field is like one that never held anything. */
export const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')

/** What a field holds when two people have changed it since it was `before`. What somebody has typed here goes first. */
export function mergeValues(before: unknown, mine: unknown, theirs: unknown): unknown {
  return isSame(before, mine) ? theirs : mine
}

/** The same for a list with an entry in each line, which takes up the changes of both. */
export function mergeLines(before: unknown, mine: unknown, theirs: unknown): string {
  const [old, own, others] = [before, mine, theirs].map(text => String(text ?? '').split('\n'))
  const kept = others!.filter(line => own!.includes(line) || !old!.includes(line))
  const added = own!.filter(line => !old!.includes(line) && !others!.includes(line))
  return [...kept, ...added].join('\n')
}
