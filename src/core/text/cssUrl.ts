import { safeWebAddress } from './links'

/** An address from outside as a CSS value: `url("…")`, or none for what is no web address. */
export function cssUrl(address: string | null | undefined): string | undefined {
  const href = safeWebAddress(address)
  return href && `url("${href.replace(/["\\\n\r\f]/g, character => encodeURIComponent(character))}")`
}
