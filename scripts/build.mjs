// `npm run build`; `npm start` and the tests build a client of their own.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import process from 'node:process'
import { installPackages } from './install.mjs'

/** Each needs its host: they can't be addresses on the client's own. */
const addresses = ['INSTANCE_URL', 'PRUFFO_ANALYTICS_SCRIPT_URL', 'PRUFFO_EMOJI_IMAGE_URL', 'PRUFFO_AD_LOADER_URL', 'PRUFFO_AD_DISPLAY_URL', 'PRUFFO_AD_TEST_URL']
const sources = ['src', 'public', 'index.html', 'vite.config.ts', 'build', 'package.json', 'package-lock.json']

/** The client that the local instance serves. What was built for somebody's server stays as it is. */
export const buildForTrying = () => build('.cache/client', { ...process.env, INSTANCE_URL: '' })

/** Builds the client into `dist/`, to be copied to a server. */
function buildForInstance() {
  const policy = () => existsSync('dist/content-security-policy.txt') && readFileSync('dist/content-security-policy.txt', 'utf8')
  const lastPolicy = policy()
  build('dist', process.env)
  if (lastPolicy && policy() !== lastPolicy)
    console.log('The Content-Security-Policy has changed: send the new header from dist/content-security-policy.txt with this build.')
}

/** Builds only when something that the client is made of has changed. */
function build(folder, env) {
  const stamp = join(folder, '.built-from')
  const state = fingerprint(env)
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === state)
    return
  const wrong = addresses.find(name => env[name] && !(/^https?:\/\/\w/.test(env[name]) && URL.canParse(env[name])))
  if (wrong) {
    console.error(`${wrong} must be an address with https:// or http://, not "${env[wrong]}".`)
    process.exit(1)
  }
  console.log('Building the client …')
  const { status } = spawnSync(process.execPath, ['node_modules/vite/bin/vite.js', 'build', '--outDir', folder, '--logLevel', 'warn'], { stdio: 'inherit', env })
  if (status !== 0) {
    console.error('The client could not be built.')
    process.exit(1)
  }
  writeFileSync(stamp, state)
}

function fingerprint(env) {
  const hash = createHash('sha256').update(JSON.stringify(
    Object.entries(env).filter(([name]) => name === 'INSTANCE_URL' || name.startsWith('PRUFFO_')).sort(),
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
  buildForInstance()
}
