import type { Database } from './database'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import process from 'node:process'
import { deserialize, serialize } from 'node:v8'
import { createDatabase } from './database'
import { initialSettings } from './users/people'

/** The database of an earlier run, or an empty one. */
export function loadDatabase(file: string): Database {
  const db = createDatabase(existsSync(file) ? deserialize(readFileSync(file)) : undefined)
  // Those of an earlier version lack what has come since.
  for (const person of db.people)
    Object.assign(person, { ...initialSettings(), ...person })
  return db
}

/**
 * Saves what people write, until the process ends. False when another instance does so already:
 * the two would write over each other's data.
 */
export function keepSaved(db: Database, file: string): boolean {
  const mark = `${file}.process`
  if (isHeldByAnother(mark))
    return false
  const save = saverOf(db, file, mark)
  const saveFromTimeToTime = () => {
    const start = performance.now()
    save()
    // Large uploads take their time, and nobody gets an answer meanwhile.
    setTimeout(saveFromTimeToTime, 1000 + 10 * (performance.now() - start))
  }
  saveFromTimeToTime()
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, () => {
      save()
      process.exit(0)
    })
  }
  process.on('exit', () => rmSync(mark, { force: true }))
  return true
}

/** The mark names the process that has the data. An old one was left by a crash, and its number may be somebody else's now. */
function isHeldByAnother(mark: string): boolean {
  if (!existsSync(mark) || Date.now() - statSync(mark).mtimeMs > 60_000)
    return false
  const owner = Number(readFileSync(mark, 'utf8'))
  return owner > 0 && owner !== process.pid && isRunning(owner)
}

function isRunning(id: number): boolean {
  try {
    return process.kill(id, 0)
  }
  catch {
    return false
  }
}

/** Returns a function that renews the mark and writes what has changed since its last call, whole or not at all. */
function saverOf(db: Database, file: string, mark: string): () => void {
  let saved: Uint8Array | undefined
  let trouble = ''
  return () => {
    try {
      mkdirSync(dirname(file), { recursive: true })
      writeFileSync(mark, String(process.pid))
      const { files, ...records } = db.dump()
      // What was uploaded is large and never changes: its records tell whether there is anything new.
      const state = serialize([records, [...db.files].map(({ content, ...record }) => record)])
      if (saved && state.equals(saved))
        return
      // Credentials are hashes, but messages and addresses are people's own.
      writeFileSync(`${file}.new`, serialize({ files, ...records }), { mode: 0o600, flush: true })
      renameSync(`${file}.new`, file)
      saved = state
      trouble = ''
    }
    catch (error) {
      // Such as a full disk: people can go on, and the next try may do better.
      if (trouble !== String(error))
        console.error(`What you write can't be saved now. ${error}`)
      trouble = String(error)
    }
  }
}
