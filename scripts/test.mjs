// `npm test`: everything that must hold before a change lands, ending with one line that says what passed.
import { spawn } from 'node:child_process'
import process from 'node:process'
import { installPackages } from './install.mjs'

installPackages()
const { ensureChromium } = await import('./chromium.mjs')
ensureChromium()

// These don't need each other: side by side they take half the time.
const checks = [
  ['type check', 'node_modules/vue-tsc/bin/vue-tsc.js', '--noEmit'],
  ['linter', 'node_modules/eslint/bin/eslint.js', '.', '--cache', '--cache-location', '.cache/eslint/'],
  ['search for unused code', 'node_modules/knip/bin/knip.js'],
  ['unit tests', 'node_modules/vitest/vitest.mjs', 'run', '--reporter=dot'],
]
const passed = []
const failed = []

console.log(`Running ${checks.map(([name]) => name).join(', ')} …`)
await Promise.all(checks.map(([name, ...command]) => run(name, command)))
console.log('Running browser tests …')
// They take minutes, and tell at each test how far they are.
await run('browser tests', ['node_modules/@playwright/test/cli.js', 'test'], 'inherit')

if (failed.length) {
  console.log(`\nFailed: ${failed.join(', ')}. Passed: ${passed.join(', ') || 'nothing'}.`)
  process.exit(1)
}
console.log(`\nPassed: ${passed.join(', ')}.`)

function run(name, command, out = 'pipe') {
  return new Promise((resolve) => {
    let output = ''
    const child = spawn(process.execPath, command, { stdio: ['ignore', out, out], env: process.env })
    for (const stream of [child.stdout, child.stderr])
      stream?.on('data', data => output += data)
    child.on('close', (code) => {
      const ok = code === 0
      ;(ok ? passed : failed).push(name)
      console.log(`── ${name}: ${ok ? 'passed' : 'failed'}`)
      const lines = output.trim().split('\n')
      // The end of what has passed is its summary.
      if (output)
        console.log((ok ? lines.slice(-4) : lines).join('\n'))
      resolve()
    })
  })
}
