/*
 * Answers general questions about the instance, from its settings and announcements or with fixed
 * values.
 */
import type { Handlers } from '../handlers'
import type { InstanceEndpoints } from '@/core/api/endpoints/instance'
import { page } from '../paging'

/**
 * Both version endpoints report the running version, so a client that compares them with `meta`
 * finds nothing newer.
 */
export const instance: Handlers<InstanceEndpoints> = {
  'meta': (_params, { meta }) => meta,
  'announcements': (paging, { db }) => page(db.announcements, paging),
  'release': (_params, { meta }) => ({ version: meta.version, notes: '', screenshots: [] }),
  'latest-version': (_params, { meta }) => ({ tag_name: meta.version }),
  'custom-motd': () => ['Pouring the coffee', 'Feeding the otters', 'Untangling threads', 'Polishing the stars'],
  'custom-splash-icons': () => ['/favicon.ico'],
  'sw/register': () => ({ state: 'subscribed' }),
}
