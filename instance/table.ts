/** Records by id, and in the order of time that their ids give. */
export class Table<T extends { id: string }> {
  readonly #byId = new Map<string, T>()
  /**
   * Holds the same records as the map, sorted by id as text; add and delete must change both.
   */
  #oldestFirst: T[] = []

  get size() {
    return this.#byId.size
  }

  get(id: string | null | undefined): T | undefined {
    return id == null ? undefined : this.#byId.get(id)
  }

  add(record: T): T {
    // A record with a known id replaces the old one, which would otherwise stay in the list as a
    // duplicate.
    this.delete(record.id)
    this.#byId.set(record.id, record)
    let index = this.#oldestFirst.length
    // The search starts at the end, where a new id usually belongs. Adding 'b' to 'a', 'c' steps
    // back once and inserts at 1.
    while (index > 0 && this.#oldestFirst[index - 1]!.id > record.id)
      index--
    this.#oldestFirst.splice(index, 0, record)
    return record
  }

  delete(id: string): boolean {
    if (!this.#byId.delete(id))
      return false
    // A new array is made, so a loop already running over the old one skips nothing.
    this.#oldestFirst = this.#oldestFirst.filter(record => record.id !== id)
    return true
  }

  deleteWhere(test: (record: T) => boolean): number {
    const doomed = this.#oldestFirst.filter(test)
    doomed.forEach(record => this.delete(record.id))
    return doomed.length
  }

  find(test: (record: T) => boolean): T | undefined {
    return this.#oldestFirst.find(test)
  }

  filter(test: (record: T) => boolean): T[] {
    return this.#oldestFirst.filter(test)
  }

  * newestFirst(): Generator<T> {
    const records = this.#oldestFirst
    for (let index = records.length - 1; index >= 0; index--)
      yield records[index]!
  }

  [Symbol.iterator]() {
    return this.#oldestFirst[Symbol.iterator]()
  }
}
