import { createServer } from 'node:net'
import process from 'node:process'

/** Where the local instance listens. */
export const port = Number(process.env.PORT || 3000)
export const host = process.env.HOST || '127.0.0.1'

/** Ends with one clear line when the instance can't listen there: nobody should wait for a build first. */
export async function requireFreePort() {
  // To a browser "localhost" is two addresses. Whoever listens on the other one would get our visitors.
  const [problem, ...others] = await Promise.all([host, '::1'].map(problemAt))
  const error = problem ?? others.find(other => other?.code === 'EADDRINUSE')
  if (!error)
    return
  const reasons = {
    EADDRINUSE: `Port ${port} is taken. Choose another one, such as PORT=${port + 1}.`,
    ERR_SOCKET_BAD_PORT: `PORT must be a number up to 65535, not "${process.env.PORT}".`,
  }
  console.error(reasons[error.code] ?? `Pruffo can't start: ${error.message}`)
  process.exit(1)
}

async function problemAt(host) {
  try {
    await new Promise((resolve, reject) => {
      const probe = createServer().on('error', reject)
      probe.listen(port, host, () => probe.close(resolve))
    })
  }
  catch (error) {
    return error
  }
}
