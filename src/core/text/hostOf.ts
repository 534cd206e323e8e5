/** The host that a text means, also when somebody has pasted an address or a handle: `https://Far.example/` is far.example. */
export function hostOf(text: string): string {
  const given = text.trim()
  const address = given.includes('://') ? given : `https://${given}`
  const host = URL.canParse(address) ? new URL(address).host : ''
  // Some browsers encode what no host can have, such as the star of "*.far.example".
  return host && !host.includes('%') ? host : given
}
