import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import process from 'node:process'

/** npm's own record of what stands in node_modules. */
const installed = 'node_modules/.package-lock.json'

/** Installs the packages of the lock file, only when one of them is missing or another version. */
export function installPackages() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`Pruffo needs Node 20.19 or newer. This is ${process.version}.`)
    process.exit(1)
  }
  const here = existsSync(installed) ? packagesIn(installed) : {}
  const isComplete = Object.entries(packagesIn('package-lock.json'))
    .every(([path, wanted]) => path === '' || wanted.optional || here[path]?.version === wanted.version)
  if (isComplete)
    return
  console.log('Installing packages …')
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (status !== 0) {
    console.error('The packages could not be installed. Are you connected?')
    process.exit(1)
  }
}

function packagesIn(lockFile) {
  return JSON.parse(readFileSync(lockFile, 'utf8')).packages ?? {}
}
