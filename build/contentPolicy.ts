import type { Plugin } from 'vite'
import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** The header that belongs to the built host page stands beside it, in `content-security-policy.txt`. */
export function contentPolicy(): Plugin {
  let env: Record<string, string | undefined>
  return {
    name: 'content-policy',
    apply: 'build',
    configResolved(config) {
      env = config.env
    },
    writeBundle({ dir }) {
      const page = readFileSync(join(dir!, 'index.html'), 'utf8')
      writeFileSync(join(dir!, 'content-security-policy.txt'), policyFor(page, env))
    },
  }
}

/**
 * Only the client's own scripts run. Pictures, players and streams come from all over the federation, and people's own
 * styles stand in the page.
 */
function policyFor(page: string, { PRUFFO_ANALYTICS_SCRIPT_URL, PRUFFO_AD_LOADER_URL, PRUFFO_AD_DISPLAY_URL }: Record<string, string | undefined>): string {
  const inlineScripts = Array.from(page.matchAll(/<script(?![^>]*\s(?:src=|type="application\/json"))[^>]*>(.*?)<\/script>/gs), ([, script]) => script!)
  const hashes = inlineScripts.map(script => `'sha256-${createHash('sha256').update(script).digest('base64')}'`)
  const others = [PRUFFO_ANALYTICS_SCRIPT_URL, PRUFFO_AD_LOADER_URL, PRUFFO_AD_DISPLAY_URL].flatMap(address => address ? [new URL(address).origin] : [])
  // Without encryption only where the client itself comes so, as browsers have it.
  const anywhere = ['http:', 'https:', 'data:', 'blob:']
  return Object.entries({
    'default-src': ['\'self\''],
    'script-src': ['\'self\'', ...hashes, ...new Set(others)],
    'worker-src': ['\'self\'', 'blob:'],
    'style-src': ['\'self\'', 'https:', '\'unsafe-inline\''],
    'img-src': anywhere,
    'media-src': anywhere,
    'font-src': anywhere,
    'connect-src': [...anywhere, 'ws:', 'wss:'],
    'frame-src': ['http:', 'https:'],
    'object-src': ['\'none\''],
    'base-uri': ['\'none\''],
    'form-action': ['\'self\''],
    'frame-ancestors': ['\'none\''],
  }).map(([name, sources]) => `${name} ${sources.join(' ')}`).join('; ')
}
