// `npm run dev`: the client with hot reload, and behind it the local instance, which restarts when its code changes.
import { spawn } from 'node:child_process'
import process from 'node:process'
import { installPackages } from './install.mjs'
import { requireFreePort } from './port.mjs'

await requireFreePort()
installPackages()
process.env.INSTANCE_URL = ''
const { createLogger, createServer } = await import('vite')
const logger = createLogger()
const { error } = logger
// A page that is left cuts its stream off: that's no news.
logger.error = (message, options) => options?.error?.code === 'ECONNRESET' || error(message, options)
const client = await createServer({ customLogger: logger })
await client.listen()

const instance = spawn(process.execPath, ['--import', 'tsx', '--watch', '--watch-preserve-output', 'instance/main.ts'], {
  stdio: 'inherit',
  env: { ...process.env, CLIENT_URL: new URL(client.resolvedUrls.local[0]).origin },
})
for (const signal of ['SIGINT', 'SIGTERM'])
  process.on(signal, () => instance.kill())
instance.on('exit', code => process.exit(code ?? 0))
