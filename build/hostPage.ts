import type { HtmlTagDescriptor, Plugin } from 'vite'

/** Puts into the host page what only some builds have: the splash service's address and the analytics tag. */
export function hostPage(): Plugin {
  let env: Record<string, string | undefined>
  return {
    name: 'host-page',
    configResolved(config) {
      env = config.env
    },
    transformIndexHtml(html) {
      const tags: HtmlTagDescriptor[] = []
      if (env.PRUFFO_ANALYTICS_SCRIPT_URL) {
        tags.push({
          tag: 'script',
          attrs: { 'defer': true, 'src': env.PRUFFO_ANALYTICS_SCRIPT_URL, 'data-domain': env.PRUFFO_ANALYTICS_DOMAIN ?? '' },
          injectTo: 'head',
        })
      }
      const service = env.PRUFFO_SPLASH_SERVICE_URL
      return {
        html: service ? html.replace('id="splash"', `id="splash" data-service="${encodeURI(service)}"`) : html,
        tags,
      }
    },
  }
}
