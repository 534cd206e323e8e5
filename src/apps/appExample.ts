import type { OAuthApp } from '@/core/api/records/app'
import { instanceUrl } from '@/core/instance/address'

export const authorizationUrl = `${instanceUrl}/oauth/authorize`
export const tokenUrl = `${instanceUrl}/oauth/token`

export const scopeOf = ({ permission }: OAuthApp) => (permission ?? []).join(' ')

const firstRedirect = ({ redirectUris }: OAuthApp) => encodeURIComponent(redirectUris?.[0] ?? '')

/** Where the app sends somebody who is to let it in. */
export function exampleAddress(app: OAuthApp): string {
  return `${authorizationUrl}?client_id=${app.id}&redirect_uri=${firstRedirect(app)}&response_type=code&scope=${encodeURIComponent(scopeOf(app))}`
}

/** How it then gets its token. */
export function exampleRequest(app: OAuthApp): string {
  return `POST ${tokenUrl}\nclient_id=${app.id}&client_secret=${app.secret ?? ''}&redirect_uri=${firstRedirect(app)}&grant_type=authorization_code&code=CODE`
}
