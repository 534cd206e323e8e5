import { instanceUrl } from '../instance/address'
import { safeWebAddress } from './links'

/** An address from outside as a CSS value: `url("…")`, or none for what is no web address. */
export function cssUrl(address: string | null | undefined): string | undefined {
  const href = safeWebAddress(address)
  return href && `url("${href.replace(/["\\\n\r\f]/g, character => encodeURIComponent(character))}")`
}

/**
 * Whether a value of somebody's style or theme would ask another host for a picture, and so tell it who is reading.
 * What could hide an address counts, too: escapes, and functions that take it as a text.
 */
export function asksOtherHosts(value: string): boolean {
  const withoutOwn = value.replace(/url\(([^()\\]*)\)/gi, (url, address) => isOwn(address.trim().replace(/^["']|["']$/g, '')) ? '' : url)
  return /\\|(?:url|src|image|image-set)\s*\(/i.test(withoutOwn)
}

function isOwn(address: string): boolean {
  const { protocol, origin } = URL.canParse(address, instanceUrl) ? new URL(address, instanceUrl) : {}
  return protocol === 'data:' || origin === instanceUrl
}
