import type { Plugin } from 'vite'
import { usualRequest } from '../src/timeline/usualRequest.ts'

const home = '/src/home.ts'
const catalogue = /\/locales\/([\w-]+)\.ts\?whole$/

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
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        // Nearly all of it runs at once. Told so, Chromium compiles it beside the page's work instead of in the midst of it.
        for (const file of Object.values(bundle)) {
          if (file.type === 'chunk' && file.isEntry)
            file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
        }
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
        const homeChunk = chunks.find(({ moduleIds }) => moduleIds.some(id => id.endsWith(home)))!
        const styles = [...homeChunk.viteMetadata?.importedCss ?? []].map(file => `/${file}`)
        const catalogues = Object.fromEntries(chunks.flatMap(({ facadeModuleId, fileName }) => {
          const [, code] = facadeModuleId?.match(catalogue) ?? []
          return code ? [[code, `/${fileName}`]] : []
        }))
        const [clientScript, client] = html.match(/<script type="module"[^>]* src="([^"]+)"><\/script>/)!
        const [clientStyles] = html.match(/<link rel="stylesheet"[^>]*>/)!
        return {
          html: html
            .replace(clientScript, `<link rel="modulepreload" crossorigin href="${client}">`)
            // A script behind a style sheet waits for it, and with it the rest of the page.
            .replace(clientStyles, '')
            .replace('</body>', `${clientStyles}</body>`),
          tags: [
            { tag: 'script', injectTo: 'head', children: fetchAhead(`/${homeChunk.fileName}`, catalogues, styles, instanceUrl) },
            { tag: 'script', attrs: { type: 'module' }, injectTo: 'body', children: startClient(client!, styles) },
          ],
        }
      },
    },
  }
}

function fetchAhead(home: string, catalogues: Record<string, string>, styles: string[], instanceUrl?: string) {
  return `try {
  const account = JSON.parse(localStorage.getItem('account'))
  if (account) {
    const catalogues = ${JSON.stringify(catalogues)}
    const language = [localStorage.getItem('lang'), localStorage.getItem('locale')].find(code => code in catalogues) ?? 'en-US'
    // By the names under which the client asks for them.
    window.loadedAhead = { home: ${JSON.stringify(home)}, [language]: catalogues[language] }
    const fetchSoon = (href, attributes) => document.head.append(Object.assign(document.createElement('link'), attributes, { href }))
    for (const script of Object.values(loadedAhead)) fetchSoon(script, { rel: 'modulepreload' })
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
      }).then(response => response.status === 200 ? response.text() : Promise.reject(response.status))
      const askedAhead = window.askedAhead = { request, answer }
      answer.then(text => askedAhead.text = text, () => {})
    }
  }
} catch {}`
}

/**
 * The first screen brings the client along: so both run in one go, and no frame comes between them. Its styles have to
 * stand behind those of the client, and be there before anything is drawn with them.
 */
function startClient(client: string, styles: string[]) {
  return `if (window.loadedAhead) {
  const styles = ${JSON.stringify(styles)}.map((href) => {
    const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '', href })
    document.body.append(link)
    return link.sheet || new Promise((onload, onerror) => Object.assign(link, { onload, onerror }))
  })
  for (const [name, script] of Object.entries(loadedAhead)) {
    loadedAhead[name] = Promise.all([import(script), ...styles]).then(([module]) => module)
    loadedAhead[name].catch(() => {})
  }
}
import('${client}').catch(() => window.dispatchEvent(new Event('startfailed')))`
}
