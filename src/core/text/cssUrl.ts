import { instanceUrl } from '../instance/address'
import { parseUrl, safeWebAddress } from './links'

/** An address from outside as a CSS value: `url("…")`, or none for what is no web address. */
export function cssUrl(address: string | null | undefined): string | undefined {
  const href = safeWebAddress(address)
  return href && `url("${href.replace(/["\\\n\r\f]/g, character => encodeURIComponent(character))}")`
}

/**
 * Whether a value of somebody's style or theme would ask for more than the instance's own files: another host would
 * learn who is reading. What could hide an address counts, too: escapes, and functions that take it as a text.
 */
export function asksBeyondOwnFiles(value: string): boolean {
  const withoutOwn = value.replace(/url\(([^()\\]*)\)/gi, (url, address) => isOwn(address.trim().replace(/^["']|["']$/g, '')) ? '' : url)
  return /\\|(?:url|src|image|image-set)\s*\(/i.test(withoutOwn)
}

/**
 * Only where the instance has files. Its other addresses do something in the name of whoever's cookie comes along, or
 * fetch what another address says: the proxy, somebody's picture, a link's summary.
 */
function isOwn(address: string): boolean {
  const url = parseUrl(address, instanceUrl)
  return url?.protocol === 'data:'
    || (url?.origin === instanceUrl && /^\/(?:files|client-assets|static-assets)\/[\w./-]+$/.test(url.pathname + url.search))
}
