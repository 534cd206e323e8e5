import { $store } from '../stores/preferences'
import { parseUrl } from '../text/links'
import { appendQuery, urlQuery } from '../text/query'
import { instanceUrl } from './address'

/** The address of a copy of a picture that doesn't move. What is no address stays as it is: a broken picture harms nobody. */
export function staticImageUrl(address: string): string {
  const url = parseUrl(address, instanceUrl)
  if (!url)
    return address
  if (url.href.startsWith(`${instanceUrl}/proxy/`)) {
    url.searchParams.set('static', '1')
    return url.href
  }
  return appendQuery(`${instanceUrl}/proxy/${url.host}${url.pathname}`, urlQuery({ url: url.href, static: '1' }))
}

/** The address to show a picture from: that of a still copy for whoever wants nothing to move. */
export function shownImageUrl<Address extends string | null | undefined>(address: Address): Address | string {
  return address && $store.reactiveState.disableShowingAnimatedImages.value ? staticImageUrl(address) : address
}
