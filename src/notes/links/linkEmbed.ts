/*
 * Decides by host and path alone whether a link can be shown as a live stream, a Spotify player or
 * a status post.
 */
import { buildSettings } from '@/core/buildSettings'

/** What stands in place of a link's card, or can be opened from it. */
export type LinkEmbed
  = | { type: 'live' }
    | { type: 'spotify', src: string }
    | { type: 'status', id: string }

const statusHosts = new Set(['twitter.com', 'mobile.twitter.com', 'x.com'])

/**
 * Undefined without a configured address, which equals no link's host.
 */
const liveHost = () => buildSettings.livePlaybackUrl ? new URL(buildSettings.livePlaybackUrl).host : undefined

export function embedOf({ host, pathname }: URL): LinkEmbed | undefined {
  if (host === liveHost() && pathname.endsWith('.m3u8'))
    return { type: 'live' }
  const [, kind, id] = pathname.split('/')
  if (host === 'open.spotify.com' && kind && id)
    return { type: 'spotify', src: `https://open.spotify.com/embed/${kind}/${id}` }
  // `/someone/status/123/photo/1` gives the id 123; a path without digits there gives none.
  const status = statusHosts.has(host) && /^\/.+\/status(?:es)?\/(\d+)/.exec(pathname)
  return status ? { type: 'status', id: status[1]! } : undefined
}
