/*
 * Lets members register apps, let them in and take that back, and hands out access tokens.
 * `oauth/authorize` checks the app and its address and stores a request, whose token then leads
 * through `auth/session/show` to `auth/accept` or `auth/deny`; either uses the request up, and
 * accepting leaves a session behind. Access tokens are a separate matter: members make them with
 * `orauth/gen-token` and see them in `i/apps`. Apps are shown through `appFor`, which keeps their
 * secret back.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { AccessRequest } from './requests'
import type { StoredToken } from './tokens'
import type { AppEndpoints } from '@/core/api/endpoints/apps'
import type { OAuthApp } from '@/core/api/records/app'
import { permissions } from '@/core/api/vocabularies'
import { randomText } from '../account/credentials'
import { at } from '../clock'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { page, rankedPage } from '../paging'
import { listOf, oneOf, optional, orNull, paged, shortText, text, wholeFrom, yesOrNo } from '../parameters'
import { Table } from '../table'
import { addressOf } from '../world'
import { addRequest, requireRequest } from './requests'
import { issueToken } from './tokens'

/**
 * Whether an app is authorized depends on who looks, so it is worked out in `appFor` and not
 * stored. The secret is required here, though answers mostly go without it.
 */
type StoredApp = Omit<OAuthApp, 'isAuthorized' | 'secret'> & { ownerId: string, secret: string }

export function tables() {
  return {
    apps: new Table<StoredApp>(),
    accessTokens: new Table<StoredToken>(),
    accessRequests: new Table<AccessRequest>(),
    /** the apps that people have let in */
    authorizedSessions: new Table<{ id: string, userId: string, appId: string, createdAt: string }>(),
  }
}

export function addSamples({ db }: World, { personNamed, ago }: Samples) {
  const [mira, noor] = [personNamed('mira').id, personNamed('noor').id]
  // Without a picture the logo stays null; `lighthouse` becomes `/sample/lighthouse.webp`.
  const add = (ownerId: string, name: string, description: string, permission: string[], picture: string | null) => db.apps.add({
    id: newId(),
    ownerId,
    name,
    description,
    permission,
    redirectUris: ['https://apps.example/return'],
    oauth2: true,
    callbackUrl: null,
    secret: randomText(),
    logo_image: picture && `/sample/${picture}.webp`,
  })
  add(mira, 'Ferry times', 'Posts when the ferry is late.', ['write:notes', 'read:notifications'], null)
  const lighthouse = add(noor, 'Lighthouse', 'Reads your timeline aloud.', ['read:account', 'read:favorites'], 'lighthouse')
  // The id is made from the same past moment as the date, so the two agree.
  db.authorizedSessions.add({ id: newId(ago(70).getTime()), userId: mira, appId: lighthouse.id, createdAt: ago(70).toISOString() })
  // `issueToken` isn't given a time, so the past moment goes to `at` together with the call.
  at(ago(200), () => issueToken(db, mira, { name: 'Kitchen screen', description: 'Shows new pictures.', iconUrl: '/sample/bread.webp', permission: ['read:account', 'read:drive'] }))
}

export const endpoints: Answers<AppEndpoints> = {
  'my/apps': member({ limit: wholeFrom(1, 100) }, ({ limit }, { me, ...world }) =>
    page(world.db.apps, { limit }, ({ ownerId }) => ownerId === me.id).map(app => appFor(world, app, me))),
  'app/show': visitor([{ appId: text, includeSecret: optional(yesOrNo) }, { id: text }], (params, { me, ...world }) => {
    // The two ways of asking are told apart by whether `id` is there.
    const app = requireApp(world.db, 'id' in params ? params.id : params.appId)
    // Only the way with `appId` can ask for the secret; asking by `id` gives the app without it.
    if ('id' in params || !params.includeSecret)
      return appFor(world, app, me)
    // A visitor's id is undefined and equals no owner, so visitors are refused here as well.
    return app.ownerId === me?.id ? { ...appFor(world, app, me), secret: app.secret } : fail('ACCESS_DENIED')
  }),
  'app/create': member({ name: shortText, description: text, permission: listOf(oneOf(permissions)), redirectUris: listOf(shortText), oauth2: yesOrNo }, (given, { me, ...world }) => {
    // Kept in a variable because `appFor` drops the secret, and the answer to creating an app has
    // to show it.
    const secret = randomText()
    // Only apps without OAuth 2 get a callback address: the first of those given, or null if the
    // list is empty.
    const callbackUrl = given.oauth2 ? null : given.redirectUris[0] ?? null
    return { ...appFor(world, world.db.apps.add({ ...given, id: newId(), ownerId: me.id, callbackUrl, secret }), me), secret }
  }),
  'app/delete': member({ appId: text }, ({ appId }, { me, db }) => {
    const { id, ownerId } = requireApp(db, appId)
    // Unlike with antennas, somebody else's app is refused by a reason of its own: apps can be
    // looked up by anybody, so that it exists is no secret.
    if (ownerId !== me.id)
      fail('ACCESS_DENIED')
    db.apps.delete(id)
    // What points to the app goes with it. `i/authorized-sessions` looks up the app of each
    // session and would break on one whose app is gone.
    db.accessRequests.deleteWhere(request => request.appId === id)
    db.authorizedSessions.deleteWhere(session => session.appId === id)
  }),

  'orauth/gen-token': member({ session: orNull(text), name: optional(orNull(shortText)), iconUrl: optional(orNull(shortText)), permission: listOf(shortText) }, ({ name, iconUrl, permission }, { me, db }) =>
    ({ token: issueToken(db, me.id, { name: name ?? null, description: null, iconUrl: iconUrl ?? null, permission }) })),

  'auth/session/show': visitor({ token: text }, ({ token }, { me, ...world }) =>
    ({ token, app: appFor(world, requireApp(world.db, requireRequest(world.db, token).appId), me) })),
  'auth/accept': member({ token: text }, ({ token }, { me, db }) => {
    const { id, appId, redirectUri } = requireRequest(db, token)
    // The request is used up at once, so its token can't be accepted a second time.
    db.accessRequests.delete(id)
    // Letting in an app again adds no second session.
    if (!isAuthorized(db, appId, me))
      db.authorizedSessions.add({ id: newId(), userId: me.id, appId, createdAt: new Date().toISOString() })
    // Without an address there is nowhere to send the person.
    if (redirectUri === null)
      return null
    const address = new URL(redirectUri)
    // Appending keeps the query that the address already has, such as the `state` from
    // `oauth/authorize`.
    address.searchParams.append('code', randomText())
    return { redirectUri: address.href }
  }),
  'auth/deny': member({ token: text }, ({ token }, { db }) => void db.accessRequests.delete(requireRequest(db, token).id)),
  'oauth/authorize': visitor({ clientId: text, redirectUri: text, responseType: text, scope: text, state: orNull(text), codeChallenge: orNull(text), codeChallengeMethod: orNull(text) }, ({ clientId, redirectUri, state }, { db }) => {
    const app = requireApp(db, clientId)
    if (!app.redirectUris.includes(redirectUri) || !URL.canParse(redirectUri))
      fail('WRONG_REDIRECT')
    const address = new URL(redirectUri)
    // The state is put into the address now, so the request needn't store it separately.
    if (state !== null)
      address.searchParams.append('state', state)
    return { token: addRequest(db, { appId: app.id, redirectUri: address.href }) }
  }),

  'i/apps': member({ ...paged, sort: optional(oneOf(['+lastUsedAt'])) }, ({ sort, ...paging }, { me, ...world }) =>
    rankedPage(world.db.accessTokens.filter(({ userId }) => userId === me.id).sort((a, b) => b.lastUsedAt.localeCompare(a.lastUsedAt)), paging)
      .map(({ hash, userId, ...app }) => ({ ...app, iconUrl: addressOf(world, app.iconUrl) }))),
  'i/revoke-token': member({ tokenId: text }, ({ tokenId }, { me, db }) => {
    // The owner is part of the condition, so somebody else's token is left alone and gets the same
    // refusal as one that doesn't exist.
    if (!db.accessTokens.deleteWhere(({ id, userId }) => id === tokenId && userId === me.id))
      fail('NO_SUCH_TOKEN')
  }),
  'i/authorized-sessions': member({ limit: wholeFrom(1, 100) }, ({ limit }, { me, ...world }) =>
    page(world.db.authorizedSessions, { limit }, ({ userId }) => userId === me.id).map(({ id, createdAt, appId }) => {
      // The app is sure to be found as long as `app/delete` takes its sessions along.
      const { name, description, logo_image } = world.db.apps.get(appId)!
      return { id, createdAt, app: { id: appId, name, description, iconUrl: addressOf(world, logo_image ?? null) } }
    })),
  'i/revoke-session': member({ sessionId: text }, ({ sessionId }, { me, db }) => {
    // As with tokens, only one's own sessions match. This removes the session and leaves access
    // tokens as they are.
    if (!db.authorizedSessions.deleteWhere(({ id, userId }) => id === sessionId && userId === me.id))
      fail('NO_SUCH_TOKEN')
  }),

  // The API is made of all subjects, this one too: it's there only once somebody asks.
  'endpoints': visitor({}, async () => (await import('../api')).endpointNames()),
  'endpoint': visitor({ endpoint: text }, async ({ endpoint }) => (await import('../api')).describeEndpoint(endpoint)),
}

/**
 * Owner and secret are taken out here, so an endpoint that means to show the secret must add it
 * back itself. For a visitor `isAuthorized` is false.
 */
function appFor(world: World, { ownerId, secret, ...app }: StoredApp, me: Person | null): OAuthApp {
  return { ...app, logo_image: addressOf(world, app.logo_image ?? null), isAuthorized: !!me && isAuthorized(world.db, app.id, me) }
}

function isAuthorized(db: Database, appId: string, me: Person): boolean {
  return !!db.authorizedSessions.find(session => session.appId === appId && session.userId === me.id)
}

function requireApp(db: Database, appId: string): StoredApp {
  return db.apps.get(appId) ?? fail('NO_SUCH_APP')
}
