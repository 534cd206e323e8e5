import type { World } from '../world'
import type { UrlSummary } from '@/core/api/records/urlSummary'
import { addressOf } from '../world'
import { parseAddress } from './http'

const noPlayer = { url: null, width: null, height: null }

/** What the pages that the sample notes link to would say. */
const known: Record<string, Partial<UrlSummary>> = {
  'https://example.com/lighthouses': {
    title: 'Counting days at the edge of the map',
    description: 'Before there were timetables there were lamps. How the keepers of the northern lights kept track of the year, and of each other.',
    thumbnail: '/sample/lighthouse.webp',
    sitename: 'Slow Reader',
  },
  'https://example.com/films/river': {
    title: 'A river, without commentary',
    description: 'Eleven minutes of water.',
    thumbnail: '/sample/forest.webp',
    sitename: 'Quiet Films',
    player: { url: '/sample/player.html', width: 640, height: 360 },
  },
}

/** Nothing is fetched: an unknown page is summed up by its own address. */
export function summaryOf(world: World, address: string): UrlSummary {
  const url = /^https?:/.test(address) ? parseAddress(address, world.url) : null
  if (!url)
    return { url: null, title: null, description: null, thumbnail: null, icon: null, sitename: null, player: noPlayer }
  const page = known[url.href] ?? {}
  // A player is another site's page. The loopback address has another name, and so another origin.
  const elsewhere = { url: world.url.replace('//localhost', '//127.0.0.1') }
  return {
    url: url.href,
    title: page.title ?? url.host + url.pathname.replace(/\/$/, ''),
    description: page.description ?? null,
    thumbnail: addressOf(world, page.thumbnail ?? null),
    icon: addressOf(world, page.title ? '/emoji/ship_it.svg' : null),
    sitename: page.sitename ?? url.host,
    player: page.player ? { ...page.player, url: addressOf(elsewhere, page.player.url) } : noPlayer,
  }
}
