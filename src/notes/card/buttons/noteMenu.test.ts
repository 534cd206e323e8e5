/*
 * Checks which menu entries each kind of reader gets, by the English labels in their order. The
 * account and the server are replaced, and each row sets who is asking before it builds the menu.
 */
import type { Note } from '@/core/api/records/note'
import { beforeAll, expect, it, vi } from 'vitest'
import { ref, shallowRef } from 'vue'
import { loadLanguage } from '@/locales/i18n'
import { noteFixture } from '../noteFixture'
import { getNoteMenu } from './noteMenu'

/**
 * Hoisted, because the mock factories below are moved above the imports and couldn't reach an
 * ordinary constant.
 */
const asker = vi.hoisted(() => ({ id: undefined as string | undefined, isModerator: false }))

// Getters, so that each row's asker is read when the menu is built.
vi.mock('@/core/account/account', () => ({
  get $i() { return asker.id ? { id: asker.id, pinnedNoteIds: ['n1'] } : null },
  get iAmModerator() { return asker.isModerator },
}))
vi.mock('@/core/api/request', () => ({
  apiRequest: vi.fn(async () => ({ isFavorited: true, isWatching: false, isMutedThread: false })),
}))

beforeAll(() => loadLanguage('en-US'))

const remote = { url: 'https://far.example/n1' }
const forAll = ['Copy contents', 'Copy link']
const forAccounts = [...forAll, 'Share via DMs', '—', 'Remove from favorites', 'Clip']

// In the last row bob owns only the echo. The menu is about the echoed note, so he may report it
// but not delete it.
it.each<[string, Partial<typeof asker>, Partial<Note>, string[]]>([
  ['a visitor', { id: undefined }, {}, forAll],
  ['a visitor, of a remote note', { id: undefined }, remote, [...forAll, 'View on remote instance']],
  ['its author', { id: 'amy' }, {}, [...forAccounts, 'Mute thread', 'Unpin from profile', '—', 'Delete and edit', 'Delete']],
  ['somebody else', { id: 'bob' }, {}, [...forAccounts, 'Watch', 'Mute thread', '—', 'Report']],
  ['a moderator', { id: 'bob', isModerator: true }, {}, [...forAccounts, 'Watch', 'Mute thread', '—', 'Promote', '—', 'Report', '—', 'Delete']],
  ['somebody who echoed it', { id: 'bob' }, { id: 'echo', userId: 'bob', renote: noteFixture() }, [...forAccounts, 'Watch', 'Mute thread', '—', 'Report']],
])('offers %s what they can do', async (_, who, fields, texts) => {
  // Resets the moderator first, or that row's setting would leak into the next.
  Object.assign(asker, { isModerator: false }, who)
  const items = await Promise.all(getNoteMenu({
    note: noteFixture(fields),
    menuButton: ref(null),
    isDeleted: ref(false),
    translating: ref(false),
    translation: shallowRef(null),
  }))
  // Entries without a place are dropped; null, the separator, shows as a dash.
  expect(items.filter(item => item !== undefined).map(item => item === null ? '—' : 'text' in item && item.text)).toEqual(texts)
})
