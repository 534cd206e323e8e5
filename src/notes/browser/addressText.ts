/** An address for a narrow bar: its host and the beginning of its path. */
export function addressText(address: string): string {
  if (!URL.canParse(address))
    return `${address.slice(0, 40)}...`
  const { host, pathname } = new URL(address)
  return pathname === '/' ? host : `${host}${pathname.slice(0, 30)}...`
}
