// These functions run in the host page, before any of the client's code is there: they stand in it as they are written
// here, and can use nothing from outside. `build/firstScreen.ts` puts them there, and beside them, as plain data, what
// differs from build to build: so the scripts stay the same, and with them the policy that lets them run.

declare global {
  interface Window {
    /** Whether the client's start has run at all: a policy can forbid it, and then nothing else tells. */
    hasBegun?: boolean
    /** The addresses of what the first screen needs, scripts by the names under which the client asks for them. */
    firstScreen?: { scripts: Record<string, string>, styles: string[] }
    /** The same scripts, once the host page has begun to run them. */
    loadedAhead?: Partial<Record<string, Promise<unknown>>>
    /** The host page's request, and its answer as text: promised, and once it's there. */
    askedAhead?: { request: string, answer: Promise<string>, text?: string, date?: string | null }
  }
}

/** What the start page asks for, unless somebody has chosen another timeline. */
export const usualRequest = ['pruffs/recommended-timeline', { limit: 11 }] as const

/** The addresses of all first screens that there are. */
export interface FirstScreens {
  /** by layout */
  homes: Record<string, { script: string, furtherScripts: string[], styles: string[] }>
  /** by language */
  catalogues: Record<string, string>
  /** the script that knows where each page's code is */
  pages: string
  /** the origin of the server, if it isn't that of the page */
  instance?: string
  usualRequest: string
  /** the client itself */
  client: string
}

/** Begins to fetch what the stored account will see first, its code as well as its notes. */
export function fetchAhead({ homes, catalogues, pages, instance = location.origin, usualRequest }: FirstScreens): void {
  const fetchSoon = (href: string, attributes: Partial<HTMLLinkElement>) =>
    document.head.append(Object.assign(document.createElement('link'), attributes, { href }))
  if (location.pathname !== '/')
    fetchSoon(pages, { rel: 'modulepreload' })

  const account = JSON.parse(localStorage.getItem('account')!)
  if (!account)
    return
  const home = homes[localStorage.getItem('ui')!] ?? homes.universal!
  const language = [localStorage.getItem('lang'), localStorage.getItem('locale')].find(code => code! in catalogues) ?? 'en-US'
  const scripts = { home: home.script, [language]: catalogues[language]! }
  window.firstScreen = { scripts, styles: home.styles }

  for (const script of [...Object.values(scripts), ...home.furtherScripts])
    fetchSoon(script, { rel: 'modulepreload' })
  for (const style of home.styles)
    fetchSoon(style, { rel: 'preload', as: 'style', crossOrigin: '' })

  const request = localStorage.getItem('firstRequest') ?? usualRequest
  // A credential goes to the server that gave it and to no other.
  if (!request || location.pathname !== '/' || location.search || (account.instanceUrl ?? instance) !== instance)
    return
  const [endpoint, params] = JSON.parse(request)
  const response = fetch(`${instance}/api/${endpoint}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...params, i: account.token }),
    credentials: 'omit',
    cache: 'no-cache',
    signal: AbortSignal.timeout(30_000),
  })
  const answer = response.then(response => response.status === 200 ? response.text() : Promise.reject(response.status))
  const askedAhead: NonNullable<Window['askedAhead']> = window.askedAhead = { request, answer }
  response.then(({ headers }) => askedAhead.date = headers.get('Date')).catch(() => {})
  answer.then(text => askedAhead.text = text, () => {})
}

/**
 * The first screen brings the client along: so both run in one go, and no frame comes between them. Its styles have to
 * stand behind those of the client, and be there before anything is drawn with them.
 */
export function startClient({ client }: FirstScreens): void {
  window.hasBegun = true
  if (window.firstScreen) {
    const { scripts, styles } = window.firstScreen
    const styled = styles.map((href) => {
      const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '', href })
      document.body.append(link)
      return link.sheet || new Promise((onload, onerror) => Object.assign(link, { onload, onerror }))
    })
    window.loadedAhead = {}
    for (const [name, script] of Object.entries(scripts)) {
      const loaded = window.loadedAhead[name] = Promise.all([import(/* @vite-ignore */ script), ...styled]).then(([module]) => module)
      loaded.catch(() => {})
    }
  }
  import(/* @vite-ignore */ client).catch(detail => window.dispatchEvent(new CustomEvent('startfailed', { detail })))
}
