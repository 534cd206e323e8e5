import type { Plugin } from 'vite'
import { usualRequest } from '../src/timeline/usualRequest.ts'

/** The pieces of the first screen of somebody who is signed in, under the names by which the client asks for them. */
const pieces = { 'home': '/src/home.ts', 'en-US': '/src/locales/en-US.ts' }

/**
 * Lets the browser fetch the first screen, its code as well as its notes, while it still reads the host page.
 * Otherwise it would learn of each piece from the one before.
 */
export function firstScreen(): Plugin {
  let instanceUrl: string | undefined
  return {
    name: 'first-screen',
    apply: 'build',
    configResolved({ env }) {
      instanceUrl = env.INSTANCE_URL
    },
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle = {} }) {
        const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
        const chunkOf = (module: string) => chunks.find(({ moduleIds }) => moduleIds.some(id => id.endsWith(module)))!
        const scripts = Object.fromEntries(Object.entries(pieces).map(([name, module]) => [name, `/${chunkOf(module).fileName}`]))
        const styles = [...chunkOf(pieces.home).viteMetadata?.importedCss ?? []].map(file => `/${file}`)
        return [
          // Behind a style sheet it would wait for it.
          { tag: 'script', injectTo: 'head-prepend', children: fetchAhead(scripts, styles, instanceUrl) },
          { tag: 'script', injectTo: 'body', children: loadAhead(scripts, styles) },
        ]
      },
    },
  }
}

function fetchAhead(scripts: Record<string, string>, styles: string[], instanceUrl?: string) {
  return `try {
  const account = JSON.parse(localStorage.getItem('account'))
  if (account) {
    window.loadedAhead = {}
    const fetchSoon = (href, attributes) => document.head.append(Object.assign(document.createElement('link'), attributes, { href }))
    for (const script of ${JSON.stringify(Object.values(scripts))}) fetchSoon(script, { rel: 'modulepreload' })
    for (const style of ${JSON.stringify(styles)}) fetchSoon(style, { rel: 'preload', as: 'style', crossOrigin: '' })

    const instance = ${instanceUrl ? JSON.stringify(new URL(instanceUrl).origin) : 'location.origin'}
    // A credential goes to the server that gave it and to no other.
    if (location.pathname === '/' && !location.search && (account.instanceUrl ?? instance) === instance) {
      const request = localStorage.getItem('firstRequest') ?? ${JSON.stringify(JSON.stringify(usualRequest))}
      const [endpoint, params] = JSON.parse(request)
      const answer = fetch(instance + '/api/' + endpoint, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ ...params, i: account.token }),
        credentials: 'omit',
        cache: 'no-cache',
      }).then(response => response.status === 200 ? response.json() : Promise.reject(response.status))
      answer.catch(() => {})
      window.askedAhead = { request, answer }
    }
  }
} catch {}`
}

/** Its styles have to stand behind those of the client, and be there before anything is drawn with them. */
function loadAhead(scripts: Record<string, string>, styles: string[]) {
  return `if (window.loadedAhead) {
  const styles = ${JSON.stringify(styles)}.map(href => new Promise((onload, onerror) =>
    document.head.append(Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '', href, onload, onerror }))))
  for (const [name, script] of Object.entries(${JSON.stringify(scripts)})) {
    loadedAhead[name] = Promise.all([import(script), ...styles]).then(([module]) => module)
    loadedAhead[name].catch(() => {})
  }
}`
}
