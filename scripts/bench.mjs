// `npm run bench`: builds the client and measures it.
import { spawnSync } from 'node:child_process'
import process from 'node:process'
import { installPackages } from './install.mjs'

installPackages()
const { buildForTrying } = await import('./build.mjs')
const { ensureChromium } = await import('./chromium.mjs')
// A missing browser ends the run here, before time goes into a build.
ensureChromium()
buildForTrying()
const { status } = spawnSync(process.execPath, ['--import', 'tsx', 'bench/main.ts', ...process.argv.slice(2)], { stdio: 'inherit' })
// A run killed by a signal has no status: that counts as failure.
process.exit(status ?? 1)
