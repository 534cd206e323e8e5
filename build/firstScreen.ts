import type { Plugin, Rolldown } from 'vite'

/** Modules of the first screen of somebody who is signed in, one for each piece that the build makes of it. */
const modules = ['/src/timeline/pages/TimelinePage.vue', '/src/locales/en-US.ts', '/src/themes/applyTheme.ts']

/**
 * Lets the browser fetch the first screen while it still reads the host page. Otherwise it would learn of each piece
 * from the one before.
 */
export function firstScreen(): Plugin {
  return {
    name: 'first-screen',
    apply: 'build',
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
          children: `if (localStorage.getItem('account')) {
  const fetchSoon = (file, attributes) => document.head.append(Object.assign(document.createElement('link'), attributes, { href: '/' + file }));
  for (const file of ${JSON.stringify(scripts)}) fetchSoon(file, { rel: 'modulepreload' });
  for (const file of ${JSON.stringify(styles)}) fetchSoon(file, { rel: 'preload', as: 'style', crossOrigin: '' });
}`,
        }]
      },
    },
  }
}
