/*
 * Lets moderators list, add, change, copy, import and export custom emojis. The instance's own
 * emojis are one array in the settings, while those of other instances lie in a table and are read
 * here but not changed. Changes to the array go through addEmoji, changeEmojis or removeEmojis,
 * which hand a whole new array to changeSettings. Handlers that change something first split `me`
 * from the context, so that what is left is the world these helpers take.
 */
import type { Answers } from '../endpoint'
import type { World } from '../world'
import type { EmojiEndpoints } from '@/core/api/endpoints/emojis'
import type { CustomEmoji } from '@/core/api/records/instance'
import { addFile } from '../drive/drive'
import { moderator } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { page } from '../paging'
import { listOf, optional, orNull, paged, recordOf, text } from '../parameters'
import { changeSettings } from '../settings/settings'
import { addressOf } from '../world'

export { tables } from './emojis'

/**
 * Import checks a file against this form. It has no id, because an id belongs to one instance and
 * addEmoji gives a new one.
 */
const exported = listOf(recordOf<Omit<CustomEmoji, 'id'>>({ name: text, category: orNull(text), aliases: listOf(text), url: text }))
const many = { ids: listOf(text), aliases: listOf(text) }

/**
 * Sorts by descending id into a copy, as the array in the settings must keep its own order. The
 * comparison has no case for equal ids and so counts on their being unique.
 */
const byId = (emojis: readonly CustomEmoji[]) => emojis.toSorted((a, b) => b.id < a.id ? -1 : 1)

export const endpoints: Answers<EmojiEndpoints> = {
  'admin/emoji/list': moderator({ ...paged, query: optional(orNull(text)) }, ({ query, ...paging }, world) =>
    page(byId(world.meta.emojis), paging, ({ name }) => !query || name.includes(query)).map(emoji => ({ ...emoji, url: addressOf(world, emoji.url) }))),
  'admin/emoji/list-remote': moderator({ ...paged, query: optional(orNull(text)), host: optional(orNull(text)) }, ({ query, host, ...paging }, world) =>
    page(world.db.remoteEmojis, paging, emoji => (!query || emoji.name.includes(query)) && (!host || emoji.host.includes(host)))
      .map(emoji => ({ ...emoji, url: addressOf(world, emoji.url) }))),
  'admin/emoji/add': moderator({ fileId: text }, ({ fileId }, { me, ...world }) => {
    const file = world.db.files.get(fileId) ?? fail('NO_SUCH_FILE')
    // The picture outlives its file.
    const { url } = world.db.files.get(addFile(world, me, { ...file, id: newId() }).id)!
    // The name is made from the file's: "my cat-face.png" loses its ending and becomes
    // "my_cat_face", since runs of other characters turn into one underscore.
    addEmoji(world, { name: file.name.replace(/\.\w+$/, '').replace(/\W+/g, '_'), category: null, aliases: [], url })
  }),
  'admin/emoji/update': moderator({ id: text, name: text, category: orNull(text), aliases: listOf(text) }, ({ id, ...changes }, { me, ...world }) => {
    // Texts and reactions find an emoji by word characters between colons, so a name such as
    // "my-cat" could never be matched there.
    if (!/^\w+$/.test(changes.name))
      fail('INVALID_PARAM', { param: 'name' })
    // Name, category and aliases are replaced together; the id and the picture stay as they were.
    changeEmojis(world, [id], () => changes)
  }),
  'admin/emoji/delete': moderator({ id: text }, ({ id }, { me, ...world }) => removeEmojis(world, [id])),
  'admin/emoji/copy': moderator({ emojiId: text }, ({ emojiId }, { me, ...world }) => {
    // The remote id and host are left behind, so the copy becomes an emoji of this instance with
    // an id of its own.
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
    // The whole file is checked before the loop starts, so a malformed entry refuses the import
    // before anything is added.
    for (const emoji of exportedEmojis(content)) {
      // Taken names are passed over here because addEmoji would refuse them with ALREADY_DONE and
      // end the import halfway.
      if (/^\w+$/.test(emoji.name) && !world.meta.emojis.some(({ name }) => name === emoji.name))
        addEmoji(world, emoji)
    }
  }),
  'export-custom-emojis': moderator({}, (_params, { me, ...world }) => {
    // Encoded before the file is added, because its size counts bytes: an "é" in an alias is one
    // character but two bytes in UTF-8.
    const content = new TextEncoder().encode(JSON.stringify(world.meta.emojis.map(({ id, ...emoji }) => emoji)))
    addFile(world, me, { id: newId(), name: 'emojis.json', type: 'application/json', size: content.length, md5: '', isSensitive: false, blurhash: null, properties: {}, url: '', thumbnailUrl: null, comment: null, folderId: null, content })
  }),
}

/** What `export-custom-emojis` has written; any other file is refused. */
function exportedEmojis(content: Uint8Array | null): Omit<CustomEmoji, 'id'>[] {
  // Stays undefined when parsing throws, so broken JSON and JSON of the wrong shape end in the
  // same refusal below.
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
  // The id comes after the spread, so it wins over any id that an imported entry may carry along.
  changeSettings(world, { emojis: [...world.meta.emojis, { ...emoji, id: newId() }] })
}

/**
 * `change` receives the emoji as it stands, so a result can build on it: aliases "cat" with "cat"
 * and "kitty" added become "cat" and "kitty". Fields it doesn't return are kept, and ids that
 * match nothing are ignored.
 */
function changeEmojis(world: World, ids: readonly string[], change: (emoji: CustomEmoji) => Partial<CustomEmoji>) {
  changeSettings(world, { emojis: world.meta.emojis.map(emoji => ids.includes(emoji.id) ? { ...emoji, ...change(emoji) } : emoji) })
}

function removeEmojis(world: World, ids: readonly string[]) {
  changeSettings(world, { emojis: world.meta.emojis.filter(({ id }) => !ids.includes(id)) })
}
