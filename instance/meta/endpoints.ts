import type { Handlers } from '../handlers'
import type { InstanceEndpoints } from '@/core/api/endpoints/instance'
import { page } from '../paging'
import { addressOf } from '../world'

export const instance: Handlers<InstanceEndpoints> = {
  'meta': (_params, world) => ({
    ...world.meta,
    uri: world.url,
    iconUrl: addressOf(world, world.meta.iconUrl),
    bannerUrl: addressOf(world, world.meta.bannerUrl),
    backgroundImageUrl: addressOf(world, world.meta.backgroundImageUrl),
    emojis: world.meta.emojis.map(emoji => ({ ...emoji, url: addressOf(world, emoji.url) })),
  }),
  'announcements': (paging, world) =>
    page(world.db.announcements, paging).map(news => ({ ...news, imageUrl: addressOf(world, news.imageUrl) })),
  'release': (_params, { meta }) => ({ version: meta.version, notes: '', screenshots: [] }),
  'latest-version': (_params, { meta }) => ({ tag_name: meta.version }),
  'custom-motd': () => ['Pouring the coffee', 'Feeding the otters', 'Untangling threads', 'Polishing the stars'],
  'custom-splash-icons': () => ['/favicon.ico'],
  'sw/register': () => ({ state: 'subscribed' }),
}
