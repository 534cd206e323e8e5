// `npm start` and `npm run dev` run this: the instance with its made-up people, kept in a file from start to start.
import type { Database } from './database'
import process from 'node:process'
import { startInstance } from './index'
import { loadDatabase, saverOf } from './savedDatabase'

const file = 'data/instance'
const port = Number(process.env.PORT || 3000)
const host = process.env.HOST || 'localhost'
const isFresh = process.argv.includes('--fresh')

if (!Number.isInteger(port) || port < 0 || port > 65535)
  stop(`PORT must be a number up to 65535, not "${process.env.PORT}".`)

const instance = await startInstance({
  port,
  host,
  sample: true,
  database: isFresh ? undefined : savedDatabase(),
  onMail: ({ to, subject, link }) => console.log(`\nMail to ${to}: ${subject}\n  ${link}`),
}).catch((error: NodeJS.ErrnoException) => stop(error.code === 'EADDRINUSE'
  ? `Port ${port} is taken. Choose another one: PORT=${port + 1} npm start`
  : `Pruffo can't start: ${error.message}`))

const save = saverOf(instance.world.db, file)
save()
setInterval(save, 1000)
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    save()
    process.exit(0)
  })
}

const accounts = [...instance.world.db.samplePasswords].slice(0, 3)
const width = Math.max(...accounts.map(({ username }) => username.length))
console.log(`
Pruffo is open at ${instance.url}

Sign in as one of the made-up people, or sign up:
${accounts.map(({ username, password }) => `  ${username.padEnd(width)}  password ${password}`).join('\n')}

Ctrl+C stops it. What you write is kept; npm start -- --fresh begins anew.`)

function savedDatabase(): Database {
  try {
    return loadDatabase(file)
  }
  catch {
    return stop(`The saved data in ${file} can't be read. Begin anew with: npm start -- --fresh`)
  }
}

function stop(message: string): never {
  console.error(message)
  process.exit(1)
}
