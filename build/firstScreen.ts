import type { Plugin, Rolldown } from 'vite'
import type { FirstScreens } from '../src/core/firstScreen/hostPage.ts'
import { existsSync, readdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { fetchAhead, startClient, usualRequest } from '../src/core/firstScreen/hostPage.ts'
import { isPageList } from './pageImports.ts'

const homeOf = (shell: string) => `src/shells/${shell}/home.ts`
const shells = readdirSync('src/shells').filter(shell => existsSync(homeOf(shell)))
/** How the scripts in the host page read what the build says there. */
const build = 'JSON.parse(document.getElementById("build").textContent)'
const catalogue = /\/locales\/([\w-]+)\.ts\?start$/

const reached = new Map<string, Set<string>>()

/** All that a layout's first screen is made of. */
function modulesOf(shell: string, bundle: Rolldown.ChunkingContext): Set<string> {
  const known = reached.get(shell)
  if (known)
    return known
  const modules = new Set([resolve(homeOf(shell))])
  reached.set(shell, modules)
  // The set grows while it is walked.
  for (const id of modules)
    bundle.getModuleInfo(id)?.importedIds.forEach(imported => modules.add(imported))
  return modules
}

function isBorrowed(id: string, bundle: Rolldown.ChunkingContext) {
  return shells.some(shell => modulesOf(shell, bundle).has(id) && !id.startsWith(resolve('src/shells', shell)))
}

/**
 * Lets the browser fetch the first screen, its code as well as its notes, while it still reads the host page.
 * Otherwise it would learn of each piece from the one before.
 */
export function firstScreen(): Plugin {
  let instanceUrl: string | undefined
  return {
    name: 'first-screen',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          input: { index: 'index.html', ...Object.fromEntries(shells.map(shell => [shell, homeOf(shell)])) },
          preserveEntrySignatures: 'allow-extension',
          output: {
            codeSplitting: {
              // Left alone, the first screen would come in eighty pieces.
              groups: [
                { name: 'start', test: /index\.html|src.main\.ts/, priority: 2 },
                // The usual layout comes in one piece, and others take from that what they show, too. Its own frame is small.
                { name: (id, bundle) => modulesOf('universal', bundle).has(id) ? 'universal' : null, priority: 1 },
                // What the others only borrow comes by itself: whoever uses it elsewhere doesn't load their frames.
                { name: (id, bundle) => isBorrowed(id, bundle) ? 'homes' : null, priority: 0.5 },
                ...shells.map(shell => ({ name: shell, test: new RegExp(`src.shells.${shell}.home\\.ts`) })),
                { name: 'theme', test: /applyTheme\.ts/ },
                { name: 'widgets', test: /WidgetSidebar\.vue|OvwNotifications\.vue|OvwTrends\.vue/ },
              ],
            },
          },
        },
      },
    }),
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
        const [clientScript, client] = html.match(/<script type="module"[^>]* src="([^"]+)"><\/script>/)!
        const [clientStyles] = html.match(/<link rel="stylesheet"[^>]*>/)!
        const isInPage = (file: string) => html.includes(`"/${file}"`)
        const screens: FirstScreens = {
          ...findScreens(bundle, isInPage),
          instance: instanceUrl ? new URL(instanceUrl).origin : undefined,
          usualRequest: JSON.stringify(usualRequest),
          client: client!,
        }
        return {
          html: html
            .replace(clientScript, `<link rel="modulepreload" crossorigin href="${client}">`)
            // A script behind a style sheet waits for it, and with it the rest of the page.
            .replace(clientStyles, '')
            .replace('</body>', `${clientStyles}</body>`),
          tags: [
            { tag: 'script', attrs: { type: 'application/json', id: 'build' }, injectTo: 'head', children: JSON.stringify(screens).replaceAll('<', '\\u003C') },
            { tag: 'script', injectTo: 'head', children: `try { (${fetchAhead})(${build}) } catch {}` },
            { tag: 'script', attrs: { type: 'module' }, injectTo: 'body', children: `(${startClient})(${build})` },
          ],
        }
      },
    },
  }
}

function findScreens(bundle: Rolldown.OutputBundle, isInPage: (file: string) => boolean): Pick<FirstScreens, 'homes' | 'catalogues' | 'pages'> {
  const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
  const address = (file: string) => `/${file}`

  const homes = Object.fromEntries(shells.map((shell) => {
    const home = chunks.find(({ moduleIds }) => moduleIds.some(id => id.endsWith(`/${homeOf(shell)}`)))!
    const all = new Set([home])
    for (const { imports } of all)
      chunks.filter(({ fileName }) => imports.includes(fileName) && !isInPage(fileName)).forEach(chunk => all.add(chunk))
    return [shell, {
      script: address(home.fileName),
      furtherScripts: [...all].slice(1).map(({ fileName }) => address(fileName)),
      // Those of a piece stand behind those of what it imports.
      styles: [...all].reverse().flatMap(({ viteMetadata }) => [...viteMetadata?.importedCss ?? []]).map(address),
    }]
  }))
  const catalogues = Object.fromEntries(chunks.flatMap(({ facadeModuleId, fileName }) => {
    const [, code] = facadeModuleId?.match(catalogue) ?? []
    return code ? [[code, address(fileName)]] : []
  }))
  return { homes, catalogues, pages: address(chunks.find(({ facadeModuleId }) => isPageList(facadeModuleId))!.fileName) }
}
