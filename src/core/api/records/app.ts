/** A program of somebody's that is registered with the instance. */
export interface OAuthApp {
  /** also its client id */
  id: string
  name: string
  description: string
  /** what it may ask for */
  permission: string[]
  /** where people may be sent back to */
  redirectUris: string[]
  oauth2: boolean
  /** by the signed-in account */
  isAuthorized: boolean
  callbackUrl: string | null
  /** for its owner only, and only when asked for */
  secret?: string
  banner_image?: string | null
  logo_image?: string | null
}

/** What has been let in by a token. */
export interface InstalledApp {
  /** of the token */
  id: string
  name: string | null
  description: string | null
  iconUrl: string | null
  createdAt: string
  lastUsedAt: string
  permission: string[]
}

/** A registered app that somebody has let in. */
export interface AuthorizedSession {
  id: string
  createdAt: string
  app: { id: string, name: string, description: string | null, iconUrl: string | null }
}
