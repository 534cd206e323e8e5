import type { HtmlTagDescriptor, Plugin } from 'vite'
import { liveAddresses } from '../instance/live/addresses.ts'

/** Puts into the host page what differs from build to build: who is asked for the splash's messages, and the analytics tag; in development also what the local instance says there. */
export function hostPage(): Plugin {
  let env: Record<string, string | undefined>
  return {
    name: 'host-page',
    configResolved(config) {
      env = config.env
    },
    transformIndexHtml(html, { server }) {
      const tags: HtmlTagDescriptor[] = []
      const [address] = server?.resolvedUrls?.local ?? []
      if (address)
        tags.push({ tag: 'meta', attrs: { name: 'pruffo-settings', content: JSON.stringify(liveAddresses(new URL(address).origin)) }, injectTo: 'head' })
      // In development the client is a plain tag of the page, and nothing else says that it has begun.
      if (server)
        tags.push({ tag: 'script', children: 'window.hasBegun = true', injectTo: 'head' })
      if (env.PRUFFO_ANALYTICS_SCRIPT_URL) {
        tags.push({
          tag: 'script',
          attrs: { 'defer': true, 'src': env.PRUFFO_ANALYTICS_SCRIPT_URL, 'data-domain': env.PRUFFO_ANALYTICS_DOMAIN ?? '' },
          injectTo: 'head',
        })
      }
      const service = env.PRUFFO_SPLASH_SERVICE_URL || env.INSTANCE_URL || ''
      return {
        html: html.replace('id="splash"', `id="splash" data-service="${encodeURI(service.replace(/\/$/, ''))}"`),
        tags,
      }
    },
  }
}
