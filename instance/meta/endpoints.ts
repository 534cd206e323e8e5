/*
 * Answers what an instance tells about itself: its settings, its announcements and a few fixed
 * replies. The settings pass through a list of public names before they leave, and stored paths
 * then become full addresses. Announcements live in one table and who has read them in another, so
 * whether one is read is worked out per person from the two.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { World } from '../world'
import type { InstanceEndpoints } from '@/core/api/endpoints/instance'
import type { Announcement } from '@/core/api/records/collections'
import type { InstanceMeta } from '@/core/api/records/instance'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { runningAds } from '../news/ads'
import { page } from '../paging'
import { optional, paged, text, yesOrNo } from '../parameters'
import { Table } from '../table'
import { addressOf } from '../world'
import { instanceMeta } from './meta'

export function tables() {
  return {
    announcements: new Table<Announcement>(),
    announcementReads: new Table<{ id: string, userId: string, announcementId: string }>(),
  }
}

export function addSamples({ db }: World, { ago }: Samples) {
  // The id is made from a time six days back, so this sample is older than the next one, which is
  // made from two days back.
  db.announcements.add({ id: newId(ago(6 * 24).getTime()), title: 'Bread on Sunday', text: 'Theo brings two loaves to the river at eleven. Bring butter, and a friend.', imageUrl: '/sample/bread.webp' })
  db.announcements.add({ id: newId(ago(2 * 24).getTime()), title: 'New emojis', text: 'Say hello to :otter:, :foxy: and :meow:. Ida drew them.', imageUrl: null })
}

export const endpoints: Answers<InstanceEndpoints> = {
  'meta': visitor({ detail: optional(yesOrNo) }, (_params, world) => ({
    ...publicSettings(world),
    uri: world.url,
    iconUrl: addressOf(world, world.meta.iconUrl),
    bannerUrl: addressOf(world, world.meta.bannerUrl),
    backgroundImageUrl: addressOf(world, world.meta.backgroundImageUrl),
    emojis: world.meta.emojis.map(emoji => ({ ...emoji, url: addressOf(world, emoji.url) })),
    ads: runningAds(world),
  })),
  'announcements': visitor(paged, (paging, { me, ...world }) =>
    page(world.db.announcements, paging).map(news => ({
      ...news,
      imageUrl: addressOf(world, news.imageUrl),
      ...(me ? { isRead: hasRead(world.db, me.id, news.id) } : {}),
    }))),
  'i/read-announcement': member({ announcementId: text }, ({ announcementId }, { me, db, stream }) => {
    if (!db.announcements.get(announcementId))
      fail('INVALID_PARAM', { param: 'announcementId' })
    // Reading twice leaves one record, which matters because the staff's list counts these records
    // as reads.
    if (!hasRead(db, me.id, announcementId))
      db.announcementReads.add({ id: newId(), userId: me.id, announcementId })
    // This has to come after the record is added: with the last unread announcement still
    // unrecorded, the test would find it and the message would not go out.
    if (!hasUnreadAnnouncement(db, me.id))
      stream.tell(me.id, 'main', 'readAllAnnouncements', undefined)
  }),
  'release': visitor({}, (_params, { meta }) => ({ version: meta.version, notes: '', screenshots: [] })),
  'latest-version': visitor({}, (_params, { meta }) => ({ tag_name: meta.version })),
  'custom-motd': visitor({}, (_params, { meta }) => meta.customMOTD),
  'custom-splash-icons': visitor({}, (_params, { meta }) => meta.customSplashIcons),
  'sw/register': member({ endpoint: text, auth: text, publickey: text }, () => ({ state: 'subscribed' })),
}

function hasRead(db: Database, userId: string, announcementId: string): boolean {
  return db.announcementReads.find(read => read.userId === userId && read.announcementId === announcementId) !== undefined
}

export function hasUnreadAnnouncement(db: Database, userId: string): boolean {
  // Without announcements there is nothing unread, so the answer is false.
  return [...db.announcements].some(({ id }) => !hasRead(db, userId, id))
}

/**
 * Taken from the defaults with nothing given, so a setting that exists only in the stored meta
 * stays out of the reply, while a new default in instanceMeta becomes public at once.
 */
const publicNames = Object.keys(instanceMeta()) as (keyof InstanceMeta)[]

/** The settings also hold passwords and keys: only what is named here goes to everybody. */
function publicSettings({ meta }: World): InstanceMeta {
  return Object.fromEntries(publicNames.map(name => [name, meta[name]])) as unknown as InstanceMeta
}
