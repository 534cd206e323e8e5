import { parseUrl } from '@/core/text/links'

/** An address for a narrow bar: its host and the beginning of its path. */
export function addressText(address: string): string {
  const url = parseUrl(address)
  if (!url)
    return `${address.slice(0, 40)}...`
  const { host, pathname } = url
  return pathname === '/' ? host : `${host}${pathname.slice(0, 30)}...`
}
