import { execFileSync, spawnSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'
import process from 'node:process'

// The small one has no window, and takes half the time for the same tests.
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** The browser that the tests drive: CHROMIUM_PATH, else the first of these names on the PATH. */
export function findChromium() {
  if (process.env.CHROMIUM_PATH)
    return process.env.CHROMIUM_PATH
  for (const name of names) {
    for (const folder of (process.env.PATH ?? '').split(delimiter)) {
      const file = join(folder, name)
      if (isExecutable(file))
        return file
    }
  }
}

/** On Debian as root the package is a command away; elsewhere we only say what is missing. */
export function ensureChromium() {
  const chosen = process.env.CHROMIUM_PATH
  if (chosen && !isExecutable(chosen)) {
    console.error(`CHROMIUM_PATH leads to no program: ${chosen}`)
    process.exit(1)
  }
  if (findChromium())
    return
  if (process.platform === 'linux' && process.getuid?.() === 0 && isExecutable('/usr/bin/apt-get')) {
    console.log('Installing Chromium for the browser tests …')
    const options = { stdio: ['ignore', 'ignore', 'inherit'], env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
    execFileSync('apt-get', ['update', '-qq'], options)
    const [small, full] = names
    const browser = spawnSync('apt-cache', ['show', small]).status === 0 ? small : full
    execFileSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', browser, 'fonts-noto-color-emoji'], options)
  }
  if (!findChromium()) {
    console.error('The browser tests need Chromium: install it, or set CHROMIUM_PATH to its program.')
    process.exit(1)
  }
}

function isExecutable(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  }
  catch {
    return false
  }
}
