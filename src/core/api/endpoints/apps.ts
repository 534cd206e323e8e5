import type { AuthorizedSession, InstalledApp, OAuthApp } from '../records/app'
import type { Permission } from '../vocabularies'
import type { None, Paging } from './paging'

export interface AppEndpoints {
  'my/apps': { params: { limit: number }, result: OAuthApp[] }
  'app/show': { params: { appId: string, includeSecret?: boolean } | { id: string }, result: OAuthApp }
  'app/create': {
    params: { name: string, description: string, permission: Permission[], redirectUris: string[], oauth2: boolean }
    /** with its secret */
    result: OAuthApp
  }
  'app/delete': { params: { appId: string }, result: void }

  /** The token is told this one time. An app that brought a session finds it by that. */
  'orauth/gen-token': {
    params: { session: string | null, name?: string | null, iconUrl?: string | null, permission: string[] }
    result: { token: string }
  }
  'auth/session/show': { params: { token: string }, result: { token: string, app: OAuthApp } }
  /** A request by OAuth 2 answers where to send the browser. */
  'auth/accept': { params: { token: string }, result: { redirectUri?: string } | null }
  'auth/deny': { params: { token: string }, result: void }
  'oauth/authorize': {
    params: {
      clientId: string
      redirectUri: string
      responseType: string
      scope: string
      state: string | null
      codeChallenge: string | null
      codeChallengeMethod: string | null
    }
    /** of the request, for `auth/accept` */
    result: { token: string }
  }

  'i/apps': { params: Paging & { sort?: '+lastUsedAt' }, result: InstalledApp[] }
  'i/revoke-token': { params: { tokenId: string }, result: void }
  'i/authorized-sessions': { params: { limit: number }, result: AuthorizedSession[] }
  'i/revoke-session': { params: { sessionId: string }, result: void }

  /** the names of all endpoints */
  'endpoints': { params: None, result: string[] }
  'endpoint': { params: { endpoint: string }, result: EndpointDescription | null }
}

export interface EndpointDescription {
  /** The type is "String", "Number", "Boolean", "Array", "Object" or another word. */
  params: { name: string, type: string }[]
}
