import type { AddressInfo } from 'node:net'
import type { Database } from './database'
import type { PersonDraft } from './users/people'
import type { Mail, World } from './world'
import type { Endpoint, Params, Result } from '@/core/api/endpoints'
import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import type { OwnAccount } from '@/core/api/records/account'
import type { InstanceMeta } from '@/core/api/records/instance'
import type { Note } from '@/core/api/records/note'
import type { ChannelEvents, ChannelName } from '@/core/api/streamChannels'
import { answer } from './api'
import { addRequest } from './apps/requests'
import { at } from './clock'
import { createDatabase } from './database'
import { createInstanceServer } from './http/server'
import { Relay } from './live/relay'
import { allServices } from './meta/meta'
import { createNote } from './notes/notes'
import { noteFor } from './notes/noteView'
import { endPolls } from './notes/polls'
import { addSampleWorld } from './sampleWorld'
import { settingsOf } from './settings/settings'
import { Steering } from './steering'
import { renewSamples } from './stories/endpoints'
import { receiveFrame } from './stream/frames'
import { Stream } from './stream/stream'
import { createPerson, findPerson, issueCredential } from './users/people'
import { ownAccount } from './users/profiles'

export interface InstanceOptions {
  /** 0 takes any free port. */
  port?: number
  /** where it listens: the loopback address unless told otherwise */
  host?: string
  /** with the made-up people and notes */
  sample?: boolean
  /** where people reach it, when something else stands before it */
  url?: string
  /** what the instance says about itself, where it differs from the usual */
  meta?: Partial<InstanceMeta>
  database?: Database
  /** settings for the client's host page, such as the addresses of an ad network */
  settings?: Record<string, string>
  /** a folder whose files it serves besides its own */
  folder?: string
  /** how many requests and frames it keeps for tests to look at */
  mostRemembered?: number
  onMail?: (mail: Mail) => void
}

/** The endpoints of the contract, and those that take no JSON. */
type AnyEndpoint = Endpoint | (string & {})

/** Starts an instance of the service and gives the handle that tests steer it by. */
export async function startInstance(options: InstanceOptions = {}) {
  const { port = 0, host = '127.0.0.1', database: db = createDatabase(), mostRemembered = 20_000 } = options
  const stream = new Stream(db)
  const steering = new Steering(mostRemembered)
  const world: World = {
    url: '',
    db,
    stream,
    broadcasts: new Map(),
    meta: settingsOf(db, { ...(options.sample ? allServices : {}), ...options.meta }),
    folder: options.folder ?? null,
    pageSettings: options.settings ?? {},
    mails: [],
    sendMail(mail) {
      world.mails.push(mail)
      options.onMail?.(mail)
    },
  }
  stream.onFrame = (frame, connection) => {
    steering.hear(steering.frames, frame)
    receiveFrame(world, frame, connection)
  }

  const relay = new Relay(world, steering)
  const server = createInstanceServer(world, steering, relay)
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, host, resolve))
  // By this name security keys work, too.
  const name = ['127.0.0.1', '0.0.0.0', '::'].includes(host) ? 'localhost' : host
  world.url = options.url ?? `http://${name}:${(server.address() as AddressInfo).port}`
  if (options.sample && db.people.size === 0)
    addSampleWorld(world)
  else if (options.sample)
    renewSamples(world)
  const pollWatch = setInterval(() => endPolls(world), 1000).unref()

  const personNamed = (username: string) => findPerson(db, username) ?? raise(`There is nobody called ${username}`)

  return {
    url: world.url,
    world,
    /** every API call and stream frame so far */
    requests: steering.requests,
    frames: steering.frames,
    /** What went wrong within the instance. Browser tests fail by it, unless they take out what they expect: `crashes.splice(0)`. */
    crashes: steering.crashes,
    mails: world.mails,
    /** what arrived from people who are live */
    recordings: relay.recordings,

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
    /** An app asks for access to an account: gives the token of the address "/auth/…" that it would open. */
    addAuthSession: (appId: string): string => addRequest(db, { appId, redirectUri: null }),
    /** Asks an endpoint as somebody, without their browser. */
    act<E extends Endpoint, P extends Params<E>>(username: string, endpoint: E, params: P): Promise<Result<E, P>> {
      return answer({ ...world, me: personNamed(username), ip: '127.0.0.1' }, endpoint, { ...params }) as Promise<Result<E, P>>
    },

    /** The next call of the endpoint fails so. */
    fail: (endpoint: AnyEndpoint, error?: Parameters<Steering['fail']>[1]) => steering.fail(endpoint, error),
    /** The next call of the endpoint is carried out, and a gateway in front of the instance answers in its place. */
    lose: (endpoint: AnyEndpoint) => steering.lose(endpoint),
    /** Answers of the endpoint wait until the returned function is called. */
    hold: (endpoint: AnyEndpoint) => steering.hold(endpoint),
    /** Pushes an event to a channel of every window that the person has open. */
    send<C extends ChannelName, T extends keyof ChannelEvents<C> & string>(username: string, channel: C, type: T, body: ChannelEvents<C>[T]) {
      stream.tell(personNamed(username).id, channel, type, body)
    },
    dropSockets() {
      stream.drop()
      relay.drop()
    },

    async close() {
      clearInterval(pollWatch)
      stream.drop()
      relay.drop()
      server.closeAllConnections()
      await new Promise(resolve => server.close(resolve))
    },
  }
}

export type Instance = Awaited<ReturnType<typeof startInstance>>

function raise(message: string): never {
  throw new Error(message)
}
