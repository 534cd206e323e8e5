const allowedProtocols = new Set(['http:', 'https:', 'mailto:', 'tel:'])

/** Like `new URL`, with nothing for what is no address. */
export function parseUrl(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base)
  }
  catch {
    return undefined
  }
}

/**
 * The one way an address from outside becomes a link: web, mail and phone addresses and own paths pass,
 * anything else (`javascript:`, `data:` …) gives undefined, and the text stays without a link.
 */
export function safeHref(address: string | null | undefined): string | undefined {
  // A server can say anything here.
  const text = typeof address === 'string' && address.trim()
  if (!text)
    return undefined
  if (text.startsWith('/'))
    return ownPath(text)
  const url = parseUrl(text)
  return url && allowedProtocols.has(url.protocol) ? url.href : undefined
}

/** Like `safeHref`, for what must be a page or a picture on the web. */
export function safeWebAddress(address: string | null | undefined): string | undefined {
  const href = safeHref(address)
  return href && /^https?:/.test(href) ? href : undefined
}

const runsHere = new Set(['javascript:', 'data:', 'vbscript:', 'blob:'])

/**
 * Where the browser may be sent when somebody has answered an app: the web, and the own schemes of phone apps.
 * What would run or show something in this page's name, and whatever is no whole address, gives undefined.
 */
export function safeCallback(address: string | null | undefined): string | undefined {
  const url = parseUrl(address as string)
  return url && !runsHere.has(url.protocol) ? url.href : undefined
}

/** To the browser an address that begins with two slashes (or a slash and a backslash) is another host. */
export function ownPath(path: string): string {
  return path.replace(/^[/\\\s]*/, '/')
}

export function safeDecodeURIComponent(text: string): string {
  try {
    return decodeURIComponent(text)
  }
  catch {
    return text
  }
}
