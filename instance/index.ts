import type { AddressInfo } from 'node:net'
import type { PersonDraft } from './people'
import type { ReceivedFrame } from './stream'
import type { Mail, World } from './world'
import type { ChannelEvents, ChannelName } from '@/core/api/channels'
import type { Endpoint, Params, Result } from '@/core/api/endpoints'
import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import type { OwnAccount } from '@/core/api/records/account'
import type { InstanceMeta } from '@/core/api/records/instance'
import type { Note } from '@/core/api/records/note'
import { createServer } from 'node:http'
import { WebSocketServer } from 'ws'
import { serveAddress } from './addresses'
import { answer, signedInPerson } from './api'
import { at } from './clock'
import { Database } from './database'
import { ApiError, refusal } from './errors'
import { receiveFrame } from './frames'
import { parseAddress, sendJson } from './http'
import { instanceMeta } from './meta'
import { createNote } from './notes'
import { noteFor } from './noteView'
import { createPerson, findPerson, issueCredential, nowPlaying } from './people'
import { endPolls } from './polls'
import { ownAccount } from './profiles'
import { mostBytesOfJson, readParameters } from './requests'
import { addSampleWorld } from './sample/world'
import { Stream } from './stream'

export interface InstanceOptions {
  /** 0 takes any free port. */
  port?: number
  /** where it listens: the loopback address unless told otherwise */
  host?: string
  /** with the made-up people and notes */
  sample?: boolean
  /** what the instance says about itself, where it differs from the usual */
  meta?: Partial<InstanceMeta>
  database?: Database
  /** a folder whose files it serves besides its own */
  folder?: string
  onMail?: (mail: Mail) => void
}

export interface ReceivedRequest {
  endpoint: string
  body: Record<string, unknown>
  /** milliseconds since 1970 */
  time: number
}

/** The endpoints of the contract, and those that take no JSON. */
type AnyEndpoint = Endpoint | (string & {})

/** Starts an instance of the service: API, stream, files and the built client on one origin. */
export async function startInstance(options: InstanceOptions = {}) {
  const { port = 0, host = 'localhost', database: db = new Database() } = options
  const requests: ReceivedRequest[] = []
  const frames: ReceivedFrame[] = []
  const failures = new Map<string, ApiError[]>()
  const holds = new Map<string, Promise<void>>()

  const stream = new Stream(db)
  const world: World = {
    url: '',
    db,
    stream,
    meta: instanceMeta(options.meta),
    folder: options.folder ?? null,
    mails: [],
    sendMail(mail) {
      world.mails.push(mail)
      options.onMail?.(mail)
    },
  }

  const server = createServer(async (request, response) => {
    const url = parseAddress(request.url ?? '/', world.url)
    if (!url)
      return response.writeHead(400).end()
    if (!url.pathname.startsWith('/api/'))
      return serveAddress(world, request, response, url)

    response.setHeader('Access-Control-Allow-Origin', '*')
    response.setHeader('Access-Control-Allow-Headers', 'Authorization, Content-Type')
    if (request.method === 'OPTIONS')
      return response.writeHead(204, { 'Access-Control-Max-Age': '86400' }).end()
    const endpoint = url.pathname.slice('/api/'.length)
    const service = /^signin\/(twitter|github|discord)$/.exec(endpoint)?.[1]
    if (service && request.method === 'GET')
      return response.writeHead(302, { 'Location': '/', 'Set-Cookie': `igi=${signInThrough(world, service)}; Path=/; SameSite=Lax` }).end()
    try {
      const body = await readParameters(request)
      requests.push({ endpoint, body, time: Date.now() })
      const failure = failures.get(endpoint)?.shift()
      if (failure)
        throw failure
      const { i, ...params } = body
      const result = await answer(world, endpoint, params, signedInPerson(world, i))
      // What was held is what the server knew when it was asked.
      const text = result === undefined ? undefined : JSON.stringify(result)
      await holds.get(endpoint)
      if (text === undefined)
        response.writeHead(204).end()
      else
        sendJson(request, response, 200, JSON.parse(text))
    }
    catch (error) {
      await holds.get(endpoint)
      if (!(error instanceof ApiError))
        console.error(`${endpoint} failed:`, error)
      const { status, body } = error instanceof ApiError ? error : refusal('SERVER_ERROR')
      sendJson(request, response, status, { error: body })
    }
  })

  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, host, resolve))
  const address = server.address() as AddressInfo
  world.url = `http://${host === '0.0.0.0' || host === '::' ? 'localhost' : host}:${address.port}`

  if (options.sample && db.people.size === 0)
    addSampleWorld(world)
  stream.onFrame = (frame, me) => {
    frames.push(frame)
    receiveFrame(world, frame, me)
  }

  stream.onConnect = ({ channel, params, send }) => {
    if (channel === 'nowPlayingStream')
      send('song', nowPlaying(world, String(params.userId)))
  }
  const pollWatch = setInterval(() => endPolls(world), 1000).unref()

  const sockets = new WebSocketServer({ noServer: true, maxPayload: mostBytesOfJson })
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy())
    const url = parseAddress(request.url ?? '/', world.url)
    try {
      const me = signedInPerson(world, url?.searchParams.get('i'))
      if (url?.pathname === '/streaming')
        return sockets.handleUpgrade(request, socket, head, socket => stream.accept(socket, me?.id ?? null))
      socket.end('HTTP/1.1 404 Not Found\r\n\r\n')
    }
    catch {
      // A socket that opened and closed again would make the client reload without end.
      socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
    }
  })

  const personNamed = (username: string) => findPerson(db, username) ?? raise(`There is nobody called ${username}`)

  return {
    url: world.url,
    world,
    requests,
    frames,
    mails: world.mails,

    addUser(draft: PersonDraft): { user: OwnAccount, credential: string } {
      const person = createPerson(world, draft)
      return { user: ownAccount(world, person), credential: issueCredential(db, person.id) }
    },
    /** A further sign-in of somebody who is there already. */
    signIn(username: string): { user: OwnAccount, credential: string } | undefined {
      const person = findPerson(db, username)
      return person && { user: ownAccount(world, person), credential: issueCredential(db, person.id) }
    },
    addNote({ by, createdAt = new Date(), ...draft }: NoteDraftBody & { by: string, createdAt?: Date }): Note {
      const author = personNamed(by)
      return noteFor(world, at(createdAt, () => createNote(world, author, draft)).id, author)!
    },
    /** Asks an endpoint as somebody, without their browser. */
    act<E extends Endpoint, P extends Params<E>>(username: string, endpoint: E, params: P): Promise<Result<E, P>> {
      return answer(world, endpoint, { ...params }, personNamed(username)) as Promise<Result<E, P>>
    },

    /** The next call of the endpoint fails so. */
    fail(endpoint: AnyEndpoint, error: { message?: string, code?: string, id?: string, status?: number } = {}) {
      const { status = 400, message = 'This failed on purpose.', code = 'FAILED', id = 'failed' } = error
      failures.set(endpoint, [...failures.get(endpoint) ?? [], new ApiError(status, { message, code, id })])
    },
    /** Answers of the endpoint wait until the returned function is called. */
    hold(endpoint: AnyEndpoint): () => void {
      let release = () => {}
      holds.set(endpoint, new Promise(resolve => release = resolve))
      return () => {
        holds.delete(endpoint)
        release()
      }
    },
    /** Pushes an event to a channel of every window that the person has open. */
    send<C extends ChannelName, T extends keyof ChannelEvents<C> & string>(username: string, channel: C, type: T, body: ChannelEvents<C>[T]) {
      stream.tell(personNamed(username).id, channel, type, body)
    },
    dropSockets: () => stream.drop(),

    async close() {
      clearInterval(pollWatch)
      stream.drop()
      sockets.close()
      server.closeAllConnections()
      await new Promise(resolve => server.close(resolve))
    },
  }
}

export type Instance = Awaited<ReturnType<typeof startInstance>>

function raise(message: string): never {
  throw new Error(message)
}

/** Outside accounts can't be asked here: each service has one friend who signs in through it. */
function signInThrough(world: World, service: string): string {
  const username = `${service}_friend`
  const person = findPerson(world.db, username) ?? createPerson(world, { username })
  return issueCredential(world.db, person.id)
}
