// `npm start` and `npm run dev` run this: the instance with its made-up people, kept in a file from start to start.
import type { Database } from './database'
import process from 'node:process'
import { startInstance } from '.'
import { host, port } from '../scripts/port.mjs'
import { keepSaved, loadDatabase } from './savedDatabase'
import { findPerson } from './users/people'

/**
 * savedDatabase is hoisted, but it reads this constant while startInstance's argument is being
 * built, so the constant has to stand above that call.
 */
const file = 'data/instance'
const isFresh = process.argv.includes('--fresh')

const instance = await startInstance({
  port,
  host,
  url: process.env.CLIENT_URL,
  sample: true,
  database: isFresh ? undefined : savedDatabase(),
  mostRemembered: 0,
  onMail: ({ to, subject, link }) => console.log(`\nMail to ${to}: ${subject}\n  ${link}`),
}).catch((error: Error) => stop(`Pruffo can't start: ${error.message}`))

/**
 * Reached only once the instance has started. A saved file that can't be read ends the process
 * earlier, so it isn't replaced by fresh data. The result decides which closing sentence is
 * printed below.
 */
const isKept = keepSaved(instance.world.db, file)
function roleOf(username: string) {
  const { isAdmin, isModerator } = findPerson(instance.world.db, username) ?? {}
  return isAdmin ? 'administrator' : isModerator ? 'moderator' : ''
}
/**
 * An account whose person is not in the database still gets an entry: its role is the empty
 * string, which sorts it behind the administrators and moderators.
 */
const all = [...instance.world.db.samplePasswords].map(account => ({ ...account, role: roleOf(account.username) }))
// Some of them look after the instance.
const accounts = [...all.filter(({ role }) => role), ...all.filter(({ role }) => !role)].slice(0, 4)
/**
 * Measured over the listed accounts alone, so that the passwords line up in one column.
 */
const width = Math.max(...accounts.map(({ username }) => username.length))
console.log(`
Pruffo is open at ${instance.url}

Sign in as one of the made-up people, or sign up:
${accounts.map(({ username, password, role }) => `  ${username.padEnd(width)}  password ${password}${role && `  (${role})`}`).join('\n')}

Ctrl+C stops it. ${isKept
  ? 'What you write is kept; npm start -- --fresh begins anew.'
  : 'What you write is forgotten then: Pruffo runs a second time, and only the first one keeps its data.'}`)

function savedDatabase(): Database {
  try {
    return loadDatabase(file)
  }
  catch {
    return stop(`The saved data in ${file} can't be read. Begin anew with: npm start -- --fresh`)
  }
}

/**
 * The return type never lets callers use this as a value, in a catch or a return, without widening
 * their own types.
 */
function stop(message: string): never {
  console.error(message)
  process.exit(1)
}
