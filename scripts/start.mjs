// `npm start`: installs, builds and serves the client with its local instance.
import { buildForTrying } from './build.mjs'
import { installPackages } from './install.mjs'
import { requireFreePort } from './port.mjs'

await requireFreePort()
installPackages()
buildForTrying()
const { register } = await import('tsx/esm/api')
register()
await import('../instance/main.ts')
