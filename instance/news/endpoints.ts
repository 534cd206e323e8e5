import type { Answers } from '../endpoint'
import type { World } from '../world'
import type { NewsEndpoints } from '@/core/api/endpoints/news'
import type { CustomEmoji } from '@/core/api/records/instance'
import { addFile } from '../drive/drive'
import { moderator } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { page } from '../paging'
import { either, listOf, number, optional, orNull, paged, recordOf, shortText, text } from '../parameters'
import { changeSettings } from '../settings/settings'
import { addressOf } from '../world'
import { sampleAds, showAds, withAddresses, withPaths } from './ads'

export { tables } from './ads'

export function addSamples(world: World) {
  sampleAds.forEach(ad => world.db.ads.add({ ...ad, id: newId() }))
  showAds(world)
}

const announcement = { title: shortText, text, imageUrl: orNull(text), reads: optional(number) }
const ad = { url: text, imageUrl: orNull(text), place: text, ratio: number, priority: text, memo: orNull(text), expiresAt: orNull(either(text, number)) }
const exported = listOf(recordOf<Omit<CustomEmoji, 'id'>>({ name: text, category: orNull(text), aliases: listOf(text), url: text }))
const many = { ids: listOf(text), aliases: listOf(text) }

const byId = (emojis: readonly CustomEmoji[]) => emojis.toSorted((a, b) => b.id < a.id ? -1 : 1)

export const endpoints: Answers<NewsEndpoints> = {
  'admin/announcements/list': moderator({}, (_params, { db }) => [...db.announcements.newestFirst()].map(news => ({
    ...news,
    reads: db.announcementReads.filter(({ announcementId }) => announcementId === news.id).length,
  }))),
  'admin/announcements/create': moderator(announcement, ({ title, text, imageUrl }, { db }) => ({ id: db.announcements.add({ id: newId(), title, text, imageUrl }).id })),
  'admin/announcements/update': moderator({ id: text, ...announcement }, ({ id, title, text, imageUrl }, { db }) =>
    void Object.assign(db.announcements.get(id) ?? fail('INVALID_PARAM', { param: 'id' }), { title, text, imageUrl })),
  'admin/announcements/delete': moderator({ id: text }, ({ id }, { db }) => void (db.announcements.delete(id) || fail('INVALID_PARAM', { param: 'id' }))),

  'admin/ad/list': moderator({}, (_params, world) => [...world.db.ads.newestFirst()].map(ad => withAddresses(world, ad))),
  'admin/ad/create': moderator(ad, (given, { me, ...world }) => {
    const { id } = world.db.ads.add({ ...withPaths(world, given), id: newId() })
    showAds(world)
    return { id }
  }),
  'admin/ad/update': moderator({ id: text, ...ad }, (given, { me, ...world }) => {
    Object.assign(world.db.ads.get(given.id) ?? fail('INVALID_PARAM', { param: 'id' }), withPaths(world, given))
    showAds(world)
  }),
  'admin/ad/delete': moderator({ id: text }, ({ id }, { me, ...world }) => {
    if (!world.db.ads.delete(id))
      fail('INVALID_PARAM', { param: 'id' })
    showAds(world)
  }),

  'admin/emoji/list': moderator({ ...paged, query: optional(orNull(text)) }, ({ query, ...paging }, world) =>
    page(byId(world.meta.emojis), paging, ({ name }) => !query || name.includes(query)).map(emoji => ({ ...emoji, url: addressOf(world, emoji.url) }))),
  'admin/emoji/list-remote': moderator({ ...paged, query: optional(orNull(text)), host: optional(orNull(text)) }, ({ query, host, ...paging }, world) =>
    page(world.db.remoteEmojis, paging, emoji => (!query || emoji.name.includes(query)) && (!host || emoji.host.includes(host)))
      .map(emoji => ({ ...emoji, url: addressOf(world, emoji.url) }))),
  'admin/emoji/add': moderator({ fileId: text }, ({ fileId }, { me, ...world }) => {
    const file = world.db.files.get(fileId) ?? fail('NO_SUCH_FILE')
    // The picture outlives its file.
    const { url } = world.db.files.get(addFile(world, me, { ...file, id: newId() }).id)!
    addEmoji(world, { name: file.name.replace(/\.\w+$/, '').replace(/\W+/g, '_'), category: null, aliases: [], url })
  }),
  'admin/emoji/update': moderator({ id: text, name: text, category: orNull(text), aliases: listOf(text) }, ({ id, ...changes }, { me, ...world }) => {
    if (!/^\w+$/.test(changes.name))
      fail('INVALID_PARAM', { param: 'name' })
    changeEmojis(world, [id], () => changes)
  }),
  'admin/emoji/delete': moderator({ id: text }, ({ id }, { me, ...world }) => removeEmojis(world, [id])),
  'admin/emoji/copy': moderator({ emojiId: text }, ({ emojiId }, { me, ...world }) => {
    const { name, category, aliases, url } = world.db.remoteEmojis.get(emojiId) ?? fail('INVALID_PARAM', { param: 'emojiId' })
    addEmoji(world, { name, category, aliases, url })
  }),
  'admin/emoji/set-category-bulk': moderator({ ids: listOf(text), category: orNull(text) }, ({ ids, category }, { me, ...world }) =>
    changeEmojis(world, ids, () => ({ category: category || null }))),
  'admin/emoji/add-aliases-bulk': moderator(many, ({ ids, aliases }, { me, ...world }) =>
    changeEmojis(world, ids, emoji => ({ aliases: [...new Set([...emoji.aliases, ...aliases])] }))),
  'admin/emoji/remove-aliases-bulk': moderator(many, ({ ids, aliases }, { me, ...world }) =>
    changeEmojis(world, ids, emoji => ({ aliases: emoji.aliases.filter(alias => !aliases.includes(alias)) }))),
  'admin/emoji/set-aliases-bulk': moderator(many, ({ ids, aliases }, { me, ...world }) => changeEmojis(world, ids, () => ({ aliases }))),
  'admin/emoji/delete-bulk': moderator({ ids: listOf(text) }, ({ ids }, { me, ...world }) => removeEmojis(world, ids)),
  'admin/emoji/import-zip': moderator({ fileId: text }, ({ fileId }, { me, ...world }) => {
    const { content } = world.db.files.get(fileId) ?? fail('NO_SUCH_FILE')
    for (const emoji of exportedEmojis(content)) {
      if (/^\w+$/.test(emoji.name) && !world.meta.emojis.some(({ name }) => name === emoji.name))
        addEmoji(world, emoji)
    }
  }),
  'export-custom-emojis': moderator({}, (_params, { me, ...world }) => {
    const content = new TextEncoder().encode(JSON.stringify(world.meta.emojis.map(({ id, ...emoji }) => emoji)))
    addFile(world, me, { id: newId(), name: 'emojis.json', type: 'application/json', size: content.length, md5: '', isSensitive: false, blurhash: null, properties: {}, url: '', thumbnailUrl: null, comment: null, folderId: null, content })
  }),
}

/** What `export-custom-emojis` has written; any other file is refused. */
function exportedEmojis(content: Uint8Array | null): Omit<CustomEmoji, 'id'>[] {
  let emojis: unknown
  try {
    emojis = JSON.parse(new TextDecoder().decode(content ?? undefined))
  }
  catch {}
  return exported(emojis) ? emojis : fail('INVALID_PARAM', { param: 'fileId' })
}

function addEmoji(world: World, emoji: Omit<CustomEmoji, 'id'>) {
  if (world.meta.emojis.some(({ name }) => name === emoji.name))
    fail('ALREADY_DONE')
  changeSettings(world, { emojis: [...world.meta.emojis, { ...emoji, id: newId() }] })
}

function changeEmojis(world: World, ids: readonly string[], change: (emoji: CustomEmoji) => Partial<CustomEmoji>) {
  changeSettings(world, { emojis: world.meta.emojis.map(emoji => ids.includes(emoji.id) ? { ...emoji, ...change(emoji) } : emoji) })
}

function removeEmojis(world: World, ids: readonly string[]) {
  changeSettings(world, { emojis: world.meta.emojis.filter(({ id }) => !ids.includes(id)) })
}
