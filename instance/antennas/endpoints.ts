/*
 * Lets members list, make, change and delete their antennas, and adds some to the sample world.
 * One form describes the settings for both making and changing. Whatever names an antenna by its
 * id goes through `ownAntenna`, which refuses other people's before anything is touched. The
 * unread marks are left to `markAntennaRead`, so that the owner hears when the last one goes.
 */
import type { Answers } from '../endpoint'
import type { Forms } from '../parameters'
import type { Samples } from '../sampleWorld'
import type { World } from '../world'
import type { AntennaEndpoints, AntennaSettings } from '@/core/api/endpoints/antennas'
import { antennaSources } from '@/core/api/vocabularies'
import { member } from '../endpoint'
import { newId } from '../ids'
import { page, wholeOr } from '../paging'
import { listOf, oneOf, orNull, paged, requireName, shortText, text, yesOrNo } from '../parameters'
import { antennaFor, markAntennaRead, ownAntenna } from './antennas'

export { tables } from './antennas'

/**
 * Name and keywords are left out of the type, so the compiler asks each sample for its own.
 */
const sample: Omit<AntennaSettings, 'name' | 'keywords'> = { src: 'all', userListId: null, userGroupId: null, users: [], excludeKeywords: [], caseSensitive: false, withReplies: false, withFile: false, notify: false }

export function addSamples({ db }: World, { personNamed }: Samples) {
  for (const owner of ['mira', 'noor']) {
    const { id } = db.antennas.add({ ...sample, id: newId(), name: 'Otters', ownerId: personNamed(owner).id, keywords: [['otter']] })
    // Marked by hand, so both owners start with something unread.
    db.unreadAntennas.add({ id })
  }
  // Either boat or sail is enough, unless harbour occurs as well. This one starts out read.
  db.antennas.add({ ...sample, id: newId(), name: 'Boats, but no harbours', ownerId: personNamed('mira').id, keywords: [['boat'], ['sail']], excludeKeywords: [['harbour']], withReplies: true })
}

/**
 * No setting is optional here, so a change sends the whole set and not just what differs.
 */
const settings: Forms<AntennaSettings> = {
  name: shortText,
  src: oneOf(antennaSources),
  userListId: orNull(text),
  userGroupId: orNull(text),
  users: listOf(text),
  keywords: listOf(listOf(text)),
  excludeKeywords: listOf(listOf(text)),
  caseSensitive: yesOrNo,
  withReplies: yesOrNo,
  withFile: yesOrNo,
  notify: yesOrNo,
}

export const endpoints: Answers<AntennaEndpoints> = {
  'antennas/list': member(paged, (paging, { me, db }) =>
    page(db.antennas, wholeOr(paging), ({ ownerId }) => ownerId === me.id).map(antenna => antennaFor(db, antenna))),
  'antennas/show': member({ antennaId: text }, ({ antennaId }, { me, db }) => antennaFor(db, ownAntenna(db, me, antennaId))),
  'antennas/create': member(settings, (given, { me, db }) => {
    // The name is checked before anything is stored, here and in the update.
    requireName(given.name)
    db.antennas.add({ id: newId(), ownerId: me.id, ...given })
  }),
  'antennas/update': member({ antennaId: text, ...settings }, ({ antennaId, ...given }, { me, db }) => {
    requireName(given.name)
    // `ownAntenna` gives the stored record itself, so assigning to it is the whole update.
    Object.assign(ownAntenna(db, me, antennaId), given)
  }),
  'antennas/delete': member({ antennaId: text }, ({ antennaId }, { me, ...world }) => {
    const { id } = ownAntenna(world.db, me, antennaId)
    // Deleting counts as reading: otherwise the mark would outlive its antenna, and the owner
    // wouldn't be told that nothing is unread any more.
    markAntennaRead(world, me, id)
    world.db.antennas.delete(id)
  }),
  'antennas/mark-read': member({ antennaId: text }, ({ antennaId }, { me, ...world }) => {
    // `markAntennaRead` deletes the mark by id without asking whose it is, so ownership is settled
    // first.
    markAntennaRead(world, me, ownAntenna(world.db, me, antennaId).id)
    return true
  }),
}
