/*
 * Takes in HTTP requests and WebSocket upgrades on one port and hands them on by path. Requests
 * under /api/ pass through serveApi and resultOf, which read the parameters, record the call and
 * turn its result or error into text; other paths go to serveAddress. Upgrades go to the relay or
 * to the stream of the world. Steering sits in between: it can make a call fail, hold its answer
 * or lose it.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Relay } from '../live/relay'
import type { Steering } from '../steering'
import type { World } from '../world'
import { createServer } from 'node:http'
import { WebSocketServer } from 'ws'
import { answer, signedInPerson, whoAsks } from '../api'
import { ApiError, refusal } from '../errors'
import { linkService } from '../integrations/linkService'
import { createPerson, findPerson, issueCredential } from '../users/people'
import { serveAddress } from './addresses'
import { feedAt } from './feeds'
import { parseAddress, sendJson, sendPage } from './http'
import { readParameters } from './requests'

const mostBytesOfFrame = 100_000

/** One origin for everything: the API, the stream, files and the client. */
export function createInstanceServer(world: World, steering: Steering, relay: Relay) {
  const server = createServer(async (request, response) => {
    try {
      // The request names only a path, so the instance's own address completes it. That is read
      // anew each time because startInstance fills it in only after the port is known.
      const url = parseAddress(request.url ?? '/', world.url)
      if (!url)
        response.writeHead(400).end()
      else if (url.pathname.startsWith('/api/'))
        await serveApi(world, steering, request, response, url)
      else
        await serveAddress(world, request, response, url)
    }
    catch (error) {
      // Part of an answer may be out already, so the connection is cut instead of sending an
      // error.
      steering.crashed(request.url, error)
      response.destroy()
    }
  })

  const sockets = new WebSocketServer({ noServer: true, maxPayload: mostBytesOfFrame })
  server.on('upgrade', (request, socket, head) => {
    // Without a listener, an error on this socket would be thrown and could end the whole process.
    socket.on('error', () => socket.destroy())
    const url = parseAddress(request.url ?? '/', world.url)
    if (url?.pathname === '/rtmp')
      return relay.accept(request, socket, head, url.searchParams.get('key'))
    if (url?.pathname !== '/streaming')
      return socket.end('HTTP/1.1 404 Not Found\r\n\r\n')
    try {
      const me = signedInPerson(world, url.searchParams.get('i'))
      sockets.handleUpgrade(request, socket, head, socket => world.stream.accept(socket, me?.id ?? null))
    }
    catch {
      // A socket that opened and closed again would make the client reload without end.
      socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
    }
  })
  return server
}

async function serveApi(world: World, steering: Steering, request: IncomingMessage, response: ServerResponse, { pathname, searchParams }: URL) {
  const endpoint = pathname.slice('/api/'.length)
  // The account menu of another instance's client asks here too.
  response.setHeader('Access-Control-Allow-Origin', '*')
  response.setHeader('Access-Control-Allow-Headers', 'Authorization, Content-Type')
  // Preflights are answered here, before resultOf, and so don't appear among the recorded
  // requests.
  if (request.method === 'OPTIONS')
    return response.writeHead(204, { 'Access-Control-Max-Age': '86400' }).end()
  const service = /^signin\/(twitter|github|discord)$/.exec(endpoint)?.[1]
  if (service && request.method === 'GET')
    return response.writeHead(302, { 'Location': '/', 'Set-Cookie': `igi=${signInThrough(world, service)}; Path=/; SameSite=Lax` }).end()
  const linked = linkService(world, request, endpoint)
  if (linked)
    return sendPage(request, response, 'Accounts', linked)

  const { status, text } = endpoint === 'fetch-rss' && request.method === 'GET'
    ? await resultOf(steering, endpoint, async () => Object.fromEntries(searchParams), ({ url }) => feedAt(String(url)))
    : await resultOf(steering, endpoint, () => readParameters(request), ({ i, ...params }) =>
        answer({ ...world, me: whoAsks(world, i, endpoint), ip: request.socket.remoteAddress ?? '' }, endpoint, params))
  // By now the call is carried out and its text fixed; holding or losing it changes only what the
  // client gets, and when.
  await steering.released(endpoint)
  if (steering.isLost(endpoint))
    return response.writeHead(502, { 'Content-Type': 'text/html' }).end('<h1>Bad gateway</h1>')
  // JSON.stringify gives undefined for an endpoint that returns nothing, which becomes an empty
  // 204.
  if (text === undefined)
    response.writeHead(204).end()
  else
    sendJson(request, response, status, text)
}

/** The answer as text, so that one that is held says what the instance knew when it was asked. */
async function resultOf(
  steering: Steering,
  endpoint: string,
  read: () => Promise<Record<string, unknown>>,
  answerTo: (body: Record<string, unknown>) => unknown,
): Promise<{ status: number, text?: string }> {
  try {
    const body = await read()
    // Recorded before a failure is thrown, so calls that are made to fail count too; one whose
    // body can't be read does not.
    steering.hear(steering.requests, { endpoint, body, time: Date.now() })
    steering.throwFailure(endpoint)
    return { status: 200, text: JSON.stringify(await answerTo(body)) }
  }
  catch (error) {
    // An ApiError is a refusal meant for the caller. Anything else is a mistake of the instance:
    // it is reported and reaches the caller only as SERVER_ERROR.
    if (!(error instanceof ApiError))
      steering.crashed(endpoint, error)
    const { status, body } = error instanceof ApiError ? error : refusal('SERVER_ERROR')
    return { status, text: JSON.stringify({ error: body }) }
  }
}

/** Outside accounts can't be asked here: each service has one friend who signs in through it. */
function signInThrough(world: World, service: string): string {
  const username = `${service}_friend`
  const person = findPerson(world.db, username) ?? createPerson(world, { username })
  return issueCredential(world.db, person.id)
}
