// `npm run build`; `npm start` and `npm test` call it too.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import process from 'node:process'
import { installPackages } from './install.mjs'

const stamp = 'dist/.built-from'
const sources = ['src', 'public', 'index.html', 'vite.config.ts', 'build', 'package.json', 'package-lock.json']

/** Builds the client into `dist/`, only when something that it is made of has changed. */
export async function buildClient() {
  const address = process.env.INSTANCE_URL
  if (address && !/^https?:\/\/\w/.test(address)) {
    console.error(`INSTANCE_URL must begin with https:// or http://, not "${address}".`)
    process.exit(1)
  }
  const state = fingerprint()
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === state)
    return
  console.log('Building the client …')
  const { status } = spawnSync(process.execPath, ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'], { stdio: 'inherit' })
  if (status !== 0) {
    console.error('The client could not be built.')
    process.exit(1)
  }
  mkdirSync('dist', { recursive: true })
  writeFileSync(stamp, state)
}

function fingerprint() {
  const hash = createHash('sha256').update(JSON.stringify(
    Object.entries(process.env).filter(([name]) => name === 'INSTANCE_URL' || name.startsWith('PRUFFO_')).sort(),
  ))
  const visit = (path) => {
    if (!existsSync(path))
      return
    if (statSync(path).isDirectory())
      readdirSync(path).sort().forEach(name => visit(join(path, name)))
    else
      hash.update(path).update(readFileSync(path))
  }
  sources.forEach(visit)
  return hash.digest('hex')
}

if (process.argv[1] === import.meta.filename) {
  installPackages()
  await buildClient()
}
