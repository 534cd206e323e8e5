// `npm start`: installs, builds and serves the client with its local instance.
import { spawn } from 'node:child_process'
import process from 'node:process'
import { buildClient } from './build.mjs'
import { installPackages } from './install.mjs'

installPackages()
await buildClient()

const server = spawn(process.execPath, ['--import', 'tsx', 'instance/main.ts', ...process.argv.slice(2)], { stdio: 'inherit' })
for (const signal of ['SIGINT', 'SIGTERM'])
  process.on(signal, () => server.kill(signal))
server.on('exit', code => process.exit(code ?? 0))
