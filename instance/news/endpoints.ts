/*
 * Lets moderators list, write, change and delete announcements and ads. Announcements are read
 * straight from their table, but ads are shown from a copy in the settings, so a change to the ads
 * table has to be followed by showAds before visitors see it.
 */
import type { Answers } from '../endpoint'
import type { World } from '../world'
import type { NewsEndpoints } from '@/core/api/endpoints/news'
import { moderator } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { either, number, optional, orNull, shortText, text } from '../parameters'
import { sampleAds, showAds, withAddresses, withPaths } from './ads'

export { tables } from './ads'

export function addSamples(world: World) {
  sampleAds.forEach(ad => world.db.ads.add({ ...ad, id: newId() }))
  showAds(world)
}

/**
 * A reads count is accepted but not stored: the handlers leave it out, and the list counts the
 * records of who has read.
 */
const announcement = { title: shortText, text, imageUrl: orNull(text), reads: optional(number) }
const ad = { url: text, imageUrl: orNull(text), place: text, ratio: number, priority: text, memo: orNull(text), expiresAt: orNull(either(text, number)) }

export const endpoints: Answers<NewsEndpoints> = {
  'admin/announcements/list': moderator({}, (_params, { db }) => [...db.announcements.newestFirst()].map(news => ({
    ...news,
    reads: db.announcementReads.filter(({ announcementId }) => announcementId === news.id).length,
  }))),
  'admin/announcements/create': moderator(announcement, ({ title, text, imageUrl }, { db }) => ({ id: db.announcements.add({ id: newId(), title, text, imageUrl }).id })),
  'admin/announcements/update': moderator({ id: text, ...announcement }, ({ id, title, text, imageUrl }, { db }) =>
    void Object.assign(db.announcements.get(id) ?? fail('NO_SUCH_ANNOUNCEMENT'), { title, text, imageUrl })),
  'admin/announcements/delete': moderator({ id: text }, ({ id }, { db }) => void (db.announcements.delete(id) || fail('NO_SUCH_ANNOUNCEMENT'))),

  'admin/ad/list': moderator({}, (_params, world) => [...world.db.ads.newestFirst()].map(ad => withAddresses(world, ad))),
  'admin/ad/create': moderator(ad, (given, { me, ...world }) => {
    // Addresses of this instance are stored as paths and made full again when listed, so they hold
    // wherever it runs. The new id comes after the spread, so nothing given can replace it.
    const { id } = world.db.ads.add({ ...withPaths(world, given), id: newId() })
    showAds(world)
    return { id }
  }),
  'admin/ad/update': moderator({ id: text, ...ad }, (given, { me, ...world }) => {
    // An unknown id fails before the settings are touched.
    Object.assign(world.db.ads.get(given.id) ?? fail('NO_SUCH_AD'), withPaths(world, given))
    showAds(world)
  }),
  'admin/ad/delete': moderator({ id: text }, ({ id }, { me, ...world }) => {
    if (!world.db.ads.delete(id))
      fail('NO_SUCH_AD')
    showAds(world)
  }),
}
