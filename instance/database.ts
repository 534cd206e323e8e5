import type { Table } from './table'
import { merged } from './merged'
import * as subjects from './subjects'

type Subjects = typeof subjects
type TablesOf<S> = S extends { tables: () => infer T } ? (tables: T) => void : never
type AllTables = TablesOf<Subjects[keyof Subjects]> extends (tables: infer T) => void ? T : never

/** Everything that the instance knows: the tables of all subjects. They hold plain records only, so that they can be saved as they are. */
export interface Database extends AllTables {
  /** The content as plain lists, a table each. */
  dump: () => Record<string, unknown[]>
}

/** An empty database, or one with what an earlier one has dumped. */
export function createDatabase(saved: Record<string, unknown[]> = {}): Database {
  const tables = merged<Table<any>>(Object.values(subjects).map(subject => 'tables' in subject ? subject.tables() : {}))
  for (const [name, table] of Object.entries(tables))
    saved[name]?.forEach(record => table.add(record))
  return {
    ...tables as any as AllTables,
    dump: () => Object.fromEntries(Object.entries(tables).map(([name, table]) => [name, [...table]])),
  }
}
