/*
 * Checks which request is stored for the next start, given a row of columns. Each case fills up
 * partial columns, lets `askAheadForFirstNotes` run and compares the stored text exactly, so the
 * order of the parameters counts, too.
 */
import type { DeckColumn } from '@/settings/deckStore'
import { expect, it } from 'vitest'
import { $instance } from '@/core/instance/instanceMeta'
import { readStored } from '@/core/storage'
import { askAheadForFirstNotes } from './columnNotes'

const columnOf = (fields: Partial<DeckColumn>) => ({ id: 'a', name: null, width: 330, ...fields }) as DeckColumn
const widgets = columnOf({ type: 'widgets' })

it.each<[string, Partial<DeckColumn>[], string]>([
  ['a column without notes is passed over', [widgets, { type: 'direct' }], '["notes/mentions",{"visibility":"specified","limit":11}]'],
  ['so is a timeline that nobody has chosen yet', [{ type: 'antenna' }, { type: 'list', listId: 'l' }], '["notes/user-list-timeline",{"listId":"l","limit":11}]'],
  ['and one that isn\'t shown here', [{ type: 'tl', tl: 'global' }, { type: 'tl', tl: 'home' }], '["notes/timeline",{"limit":11}]'],
  ['the page begins with the start page', [{ type: 'main' }, { type: 'mentions' }], '["pruffs/recommended-timeline",{"limit":11}]'],
  ['nothing is asked for a deck without notes', [widgets, { type: 'notifications' }], ''],
])('%s', (_, columns, request) => {
  // Without this, the case with `global` before `home` would ask for the global timeline.
  $instance.disableGlobalTimeline = true
  askAheadForFirstNotes(() => columns.map(columnOf))
  // Nothing has to be awaited, as `watchEffect` runs its function at once.
  expect(readStored('firstRequest')).toBe(request)
})
