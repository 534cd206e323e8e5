/*
 * Works out what the link and unlink windows say, changing the stored links on the way. The path
 * is taken apart first, then the person is found by cookie, and only then is the record rewritten
 * and the account told of. Undefined leaves the address to the caller, while a visitor who isn't
 * signed in still gets a text.
 */
import type { IncomingMessage } from 'node:http'
import type { World } from '../world'
import type { Integrations } from '@/core/api/records/account'
import { signedInPerson } from '../api'
import { tellOfAccount } from '../users/profiles'
import { integrationsOf } from './integrations'

/** Nobody is asked outside: everybody has an account on each service, under a name that sounds like theirs. */
const madeUp: Record<keyof Integrations, (username: string) => Integrations> = {
  twitter: username => ({ twitter: { screenName: `${username}_tweets` } }),
  discord: username => ({ discord: { id: '100200300400500600', username: `${username}_plays`, discriminator: '0042' } }),
  github: username => ({ github: { login: `${username}-codes` } }),
  spotify: username => ({ spotify: { externalUserId: `${username}.listens`, username: `${username} listens` } }),
}

/** What the windows `/api/connect/<service>` and `/api/disconnect/<service>` say; nothing when the address is another one. */
export function linkService(world: World, request: IncomingMessage, path: string): string | undefined {
  const [action, service] = path.split('/') as [string, keyof Integrations]
  if (request.method !== 'GET' || !['connect', 'disconnect'].includes(action) || !Object.hasOwn(madeUp, service))
    return undefined
  const me = personOfCookie(world, request)
  if (!me)
    return 'Please sign in first.'
  const { [service]: former, ...others } = integrationsOf(world, me.id)
  // The service was taken out of the others above, so disconnecting writes just the rest: with
  // twitter and github linked, disconnect/github stores twitter alone.
  world.db.integrations.add({ id: me.id, ...others, ...(action === 'connect' ? madeUp[service](me.username) : {}) })
  tellOfAccount(world, me)
  return action === 'connect' ? 'Your accounts are linked.' : 'Your accounts are no longer linked. You can close this window.'
}

function personOfCookie(world: World, request: IncomingMessage) {
  // In "a=1; igi=abc; b=2" this finds "abc"; a name that merely ends in igi doesn't match.
  const credential = /(?:^|; )igi=([^;]+)/.exec(request.headers.cookie ?? '')?.[1]
  try {
    return signedInPerson(world, credential)
  }
  catch {
    return null
  }
}
