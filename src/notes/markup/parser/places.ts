/** Finds each match of an expression in a text once, from left to right, however often it is asked for. */
export class Places {
  private readonly found: number[] = []
  private searchedTo = 0

  constructor(private readonly text: string, private readonly expression: RegExp) {}

  next(from: number): number {
    const { found } = this
    while ((found.at(-1) ?? -1) < from) {
      this.expression.lastIndex = this.searchedTo
      found.push(this.expression.exec(this.text)?.index ?? Infinity)
      this.searchedTo = this.expression.lastIndex
    }
    let low = 0
    let high = found.length - 1
    while (low < high) {
      const middle = (low + high) >> 1
      if (found[middle]! < from)
        low = middle + 1
      else
        high = middle
    }
    return found[low]!
  }
}

export type PlaceTable = Uint16Array | Uint32Array

/** For every question that was asked about a text: the answers, by place. 0 stands for none yet. */
export class PlaceMemory {
  private readonly answers = new Map<unknown, PlaceTable[]>()

  constructor(private readonly length: number) {}

  recall(question: unknown, depth: number, inLabel: boolean): PlaceTable {
    let tables = this.answers.get(question)
    if (!tables)
      this.answers.set(question, tables = [])
    return tables[depth * 2 + Number(inLabel)] ??= this.length < 0x10000 ? new Uint16Array(this.length + 1) : new Uint32Array(this.length + 1)
  }
}
