/*
 * Serves the link and unlink windows as small HTML pages and stores the change before the page is
 * sent. The boolean tells the caller whether the response has been dealt with, so it is true even
 * when the person isn't signed in. Each change rewrites the person's whole record, built from what
 * integrationsOf reads.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { World } from '../world'
import type { Integrations } from '@/core/api/records/account'
import { signedInPerson } from '../api'
import { sendContent } from '../http/http'
import { tellOfAccount } from '../users/profiles'
import { integrationsOf } from './integrations'

/** Nobody is asked outside: everybody has an account on each service, under a name that sounds like theirs. */
const madeUp: Record<keyof Integrations, (username: string) => Integrations> = {
  // Each maker returns an object with its own service as the only key, so spreading it over a
  // record leaves the other services alone.
  twitter: username => ({ twitter: { screenName: `${username}_tweets` } }),
  discord: username => ({ discord: { id: '100200300400500600', username: `${username}_plays`, discriminator: '0042' } }),
  github: username => ({ github: { login: `${username}-codes` } }),
  spotify: username => ({ spotify: { externalUserId: `${username}.listens`, username: `${username} listens` } }),
}

/** Answers the windows `/api/connect/<service>` and `/api/disconnect/<service>`; false when the address is another one. */
export function serveLinkPage(world: World, request: IncomingMessage, response: ServerResponse, path: string): boolean {
  const [action, service] = path.split('/') as [string, keyof Integrations]
  // Past this check the service is one of the keys of madeUp, which the page title and the call
  // below both count on.
  if (request.method !== 'GET' || !['connect', 'disconnect'].includes(action) || !Object.hasOwn(madeUp, service))
    return false
  const show = (text: string) => sendContent(request, response, {
    type: 'text/html; charset=utf-8',
    body: `<!doctype html><meta name="viewport" content="width=device-width"><title>${service}</title><p>${text}</p>`,
  })
  const me = personOfCookie(world, request)
  if (!me) {
    show('Please sign in first.')
    return true
  }
  const { [service]: former, ...others } = integrationsOf(world, me.id)
  world.db.integrations.add({ id: me.id, ...others, ...(action === 'connect' ? madeUp[service](me.username) : {}) })
  tellOfAccount(world, me)
  show(action === 'connect' ? 'Your accounts are linked.' : 'Your accounts are no longer linked. You can close this window.')
  return true
}

/**
 * A missing cookie and a credential that signedInPerson throws on both end up as a falsy person or
 * null, so the caller needs one test.
 */
function personOfCookie(world: World, request: IncomingMessage) {
  const credential = /(?:^|; )igi=([^;]+)/.exec(request.headers.cookie ?? '')?.[1]
  try {
    return signedInPerson(world, credential)
  }
  catch {
    return null
  }
}
