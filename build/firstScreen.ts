import type { Plugin, Rolldown } from 'vite'
import { usualRequest } from '../src/timeline/usualRequest.ts'

/** Modules of the first screen of somebody who is signed in, one for each piece that the build makes of it. */
const modules = ['/src/timeline/pages/TimelinePage.vue', '/src/locales/en-US.ts']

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
        const chunks = Object.values(bundle)
          .filter((file): file is Rolldown.OutputChunk => file.type === 'chunk'
            && modules.some(module => file.moduleIds.some(id => id.endsWith(module))))
        const scripts = chunks.map(({ fileName }) => fileName)
        const styles = chunks.flatMap(({ viteMetadata }) => [...viteMetadata?.importedCss ?? []])
        return [{
          tag: 'script',
          // Behind a style sheet it would wait for it.
          injectTo: 'head-prepend',
          children: `try {
  const account = JSON.parse(localStorage.getItem('account'))
  if (account) {
    const fetchSoon = (file, attributes) => document.head.append(Object.assign(document.createElement('link'), attributes, { href: '/' + file }))
    for (const file of ${JSON.stringify(scripts)}) fetchSoon(file, { rel: 'modulepreload' })
    for (const file of ${JSON.stringify(styles)}) fetchSoon(file, { rel: 'preload', as: 'style', crossOrigin: '' })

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
} catch {}`,
        }]
      },
    },
  }
}
