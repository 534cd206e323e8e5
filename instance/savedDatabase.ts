import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { deserialize, serialize } from 'node:v8'
import { Database } from './database'

/** The database of an earlier run, or an empty one. */
export function loadDatabase(file: string): Database {
  const db = new Database()
  if (existsSync(file))
    db.restore(deserialize(readFileSync(file)))
  return db
}

/** Returns a function that writes what has changed since its last call, whole or not at all. */
export function saverOf(db: Database, file: string): () => void {
  let saved: Uint8Array | undefined
  return () => {
    const content = serialize(db.dump())
    if (saved && content.equals(saved))
      return
    mkdirSync(dirname(file), { recursive: true })
    // Credentials are hashes, but messages and addresses are people's own.
    writeFileSync(`${file}.new`, content, { mode: 0o600, flush: true })
    renameSync(`${file}.new`, file)
    saved = content
  }
}
