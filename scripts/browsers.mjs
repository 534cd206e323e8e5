// `npm run browsers`: the daily journeys in each browser that is installed here.
import { spawnSync } from 'node:child_process'
import process from 'node:process'
import { buildForTrying } from './build.mjs'
import { installPackages } from './install.mjs'

installPackages()
buildForTrying()
const { status } = spawnSync(process.execPath, ['--import', 'tsx', '--test', '--test-reporter=spec', 'tests/browsers/journeys.ts', ...process.argv.slice(2)], { stdio: 'inherit' })
process.exit(status ?? 1)
