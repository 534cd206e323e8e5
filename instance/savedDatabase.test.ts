// @vitest-environment node
import type { ChildProcess } from 'node:child_process'
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { createRequire } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import process from 'node:process'
import { pathToFileURL } from 'node:url'
import { afterEach, expect, it, vi } from 'vitest'
import { apiClient } from '../tests/apiClient'

/**
 * All four starts share this folder, so that a later process finds what an earlier one saved. It's
 * made once, at load, and removed after the test, so it serves a single test.
 */
const folder = mkdtempSync(join(tmpdir(), 'pruffo-'))
const running: ChildProcess[] = []
afterEach(() => {
  running.forEach(child => child.kill('SIGKILL'))
  rmSync(folder, { recursive: true })
})

/** What `npm start` runs, in a folder of its own. */
async function start() {
  // Resolved from here, since the child runs in the temporary folder, where the bare name would
  // lead nowhere.
  const tsx = pathToFileURL(createRequire(import.meta.url).resolve('tsx')).href
  const child = spawn(process.execPath, ['--import', tsx, join(import.meta.dirname, 'main.ts')], {
    cwd: folder,
    env: { ...process.env, PORT: '0', TSX_TSCONFIG_PATH: join(import.meta.dirname, '../tsconfig.json') },
  })
  running.push(child)
  let output = ''
  child.stdout.on('data', data => output += data)
  await vi.waitFor(() => expect(output).toContain('Ctrl+C'), { timeout: 60_000, interval: 100 })
  const visitor = apiClient({ url: /open at (\S+)/.exec(output)![1]! })
  // The exit is awaited before the signal goes out, so that even a quick end isn't missed.
  const end = (signal: NodeJS.Signals) => Promise.all([once(child, 'exit'), child.kill(signal)])
  return { output, visitor, end }
}

// Four starts, on a machine that may be busy.
it('keeps accounts over a restart, and the data of the first when two run', { timeout: 240_000 }, async () => {
  const first = await start()
  const second = await start()
  expect(second.output).toContain('forgotten')
  await second.visitor.ask('signup', { username: 'gone', password: 'a' })
  await first.visitor.ask('signup', { username: 'amy', password: 'a' })
  // The first saves on this signal, so amy is kept even if the last timed save came before her
  // signup.
  await first.end('SIGTERM')
  await second.end('SIGTERM')

  const third = await start()
  expect(await third.visitor.ask('signin', { username: 'amy', password: 'a' })).toHaveProperty('i')
  await expect(third.visitor.ask('signin', { username: 'gone', password: 'a' })).rejects.toMatchObject({ code: 'NO_SUCH_USER' })
  // SIGKILL lets no handler run, so the mark stays behind with the number of a dead process. The
  // fourth start has to notice that and take over the data.
  await third.end('SIGKILL')
  expect((await start()).output).toContain('is kept')
})
