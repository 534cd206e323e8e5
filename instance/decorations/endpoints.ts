/*
 * Keeps the catalogue of avatar decorations: everybody signed in can list it, and moderators add,
 * edit and delete entries. Stored addresses are turned into those for clients by addressOf only on
 * the way out. Deleting an entry doesn't touch the people who wear it, since their placements hold
 * an address of their own.
 */
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { World } from '../world'
import type { DecorationEndpoints } from '@/core/api/endpoints/decorations'
import type { ManagedDecoration } from '@/core/api/records/decoration'
import { ownFile } from '../drive/drive'
import { member, moderator } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { page } from '../paging'
import { listOf, optional, orNull, paged, shortText, text, yesOrNo } from '../parameters'
import { Table } from '../table'
import { addressOf } from '../world'

export function tables() {
  return {
    decorations: new Table<ManagedDecoration>(),
  }
}

const samples: [name: string, category: string | null, credit?: string][] = [
  ['crown', 'Hats', 'ida'],
  ['party hat', 'Hats'],
  ['cat ears', 'Ears', 'ida'],
  ['bunny ears', 'Ears'],
  ['wreath', 'Seasons', 'noor'],
  ['snow', 'Seasons'],
  ['halo', null],
  ['glasses', null],
]

/**
 * Only the first space is replaced, which is enough for names of two words: "party hat" gives
 * /sample/decorations/party-hat.svg.
 */
const pictureOf = (name: string) => `/sample/decorations/${name.replace(' ', '-')}.svg`

export function addSamples({ db }: World, { personNamed }: Samples) {
  for (const [name, category, credit] of samples)
    db.decorations.add({ id: newId(), name, url: pictureOf(name), category, credit: credit ?? null })
  // This has to follow the loop, which gives the wreath its id. The name must stay among the
  // samples, or there is nothing to wear.
  const worn = db.decorations.find(({ name }) => name === 'wreath')!
  personNamed('noor').avatarDecorations = [{ id: worn.id, url: worn.url }]
}

export const endpoints: Answers<DecorationEndpoints> = {
  'decorations': member({ detail: yesOrNo }, (_params, { me: _, ...world }) =>
    [...world.db.decorations].map(({ credit, url, ...decoration }) => ({ ...decoration, url: addressOf(world, url), creditUname: credit || null }))),

  'admin/deco/list': moderator({ ...paged, query: optional(orNull(text)) }, ({ query, ...paging }, { me: _, ...world }) =>
    page(world.db.decorations, paging, ({ name, category }) => !query || [name, category ?? ''].some(text => text.toLowerCase().includes(query.toLowerCase())))
      .map(decoration => ({ ...decoration, url: addressOf(world, decoration.url) }))),
  'admin/deco/add': moderator({ fileId: text }, ({ fileId }, { me, db }) => {
    // Moderators can take anybody's file here, as ownFile allows. The last extension is cut from
    // the name: "star.v2.png" becomes "star.v2".
    const { name, type, url } = ownFile(db, me, fileId)
    if (!type.startsWith('image/'))
      fail('INAPPROPRIATE_FILE')
    db.decorations.add({ id: newId(), name: name.replace(/\.\w+$/, ''), url, category: null, credit: null })
  }),
  'admin/deco/edit': moderator([
    { id: text, name: shortText, category: orNull(shortText), credit: orNull(shortText) },
    { ids: listOf(text), category: shortText },
  ], (params, { db }) => {
    // A single edit fails for an unknown id. In an edit of many, an unknown id writes to an object
    // that is thrown away, so the others still get their category.
    if ('id' in params)
      Object.assign(db.decorations.get(params.id) ?? fail('NO_SUCH_DECORATION'), params)
    else
      params.ids.forEach(id => Object.assign(db.decorations.get(id) ?? {}, { category: params.category }))
  }),
  'admin/deco/delete': moderator([{ id: text }, { ids: listOf(text) }], (params, { db }) =>
    ('id' in params ? [params.id] : params.ids).forEach(id => db.decorations.delete(id))),
}
