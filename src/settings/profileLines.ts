interface Pair {
  name: string
  value: string
}

/** A line that people put below their profile, as it stands in the form. */
export interface ProfileLine extends Pair {
  /** stays with the line wherever it moves */
  key: number
  /** as the account has it; none for a new one */
  saved?: Pair
}

const fewestLines = 4
export const mostLines = 16
let lastKey = 0

export const emptyLine = (): ProfileLine => ({ key: ++lastKey, name: '', value: '' })

const isSame = (a: Pair | undefined, b: Pair) => a?.name === b.name && a.value === b.value
const isHalfSame = (a: Pair | undefined, b: Pair) => (!!b.name && a?.name === b.name) || (!!b.value && a?.value === b.value)
const isBlank = (line: Pair) => !line.name && !line.value
export const isTyped = (line: ProfileLine) => line.saved ? !isSame(line.saved, line) : !isBlank(line)

/** The form's lines after the account's have changed, here or in another window: what is typed and not saved yet stays. */
export function followLines(lines: readonly ProfileLine[], saved: readonly Pair[]): ProfileLine[] {
  const rest = [...lines]
  const found: (ProfileLine | undefined)[] = saved.map(() => undefined)
  const find = (fits: (line: ProfileLine, pair: Pair) => boolean) => saved.forEach((pair, index) => {
    const place = found[index] ? -1 : rest.findIndex(line => fits(line, pair))
    if (place >= 0)
      found[index] = rest.splice(place, 1)[0]
  })
  find((line, pair) => isSame(line.saved, pair))
  find((line, pair) => isSame(line, pair))
  // It was changed in another window, or here while it was being saved.
  find((line, pair) => isHalfSame(line.saved, pair) || isHalfSame(line, pair))

  const followed = saved.map((pair, index): ProfileLine => {
    const line = found[index] ?? emptyLine()
    return isTyped(line) ? { ...line, saved: pair } : { ...line, ...pair, saved: pair }
  })
  const others = rest.filter(line => !line.saved || isTyped(line)).map(line => ({ ...line, saved: undefined }))
  const all = [...followed, ...others]
  while (all.length > mostLines && isBlank(all.at(-1)!))
    all.pop()
  while (all.length < fewestLines)
    all.push(emptyLine())
  return all
}
