// `npm run dev`: the client with hot reload, against the local instance.
import { spawn } from 'node:child_process'
import process from 'node:process'
import { installPackages } from './install.mjs'

installPackages()
const port = process.env.PORT ?? '3000'
const env = { ...process.env, PORT: port, INSTANCE_URL: '' }
const children = [
  spawn(process.execPath, ['--import', 'tsx', '--watch', 'instance/main.ts'], { stdio: 'inherit', env }),
  spawn(process.execPath, ['node_modules/vite/bin/vite.js'], { stdio: 'inherit', env: { ...env, DEV_INSTANCE: `http://localhost:${port}` } }),
]
const stop = () => children.forEach(child => child.kill())
process.on('SIGINT', stop).on('SIGTERM', stop)
children.forEach(child => child.on('exit', stop))
