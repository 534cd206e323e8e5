/*
 * Checks the request that noteBody makes from a note's content and the form's setting. Each case
 * changes a plain public note and names only the fields that differ from the usual ones.
 */
import type { NoteSetting } from './noteBody'
import type { NoteContent } from './noteContent'
import type { DriveFile } from '@/core/api/records/drive'
import type { Note } from '@/core/api/records/note'
import type { UserLite } from '@/core/api/records/user'
import { expect, it } from 'vitest'
import { attached } from '@/drive/attachments'
import { noteBody } from './noteBody'

/**
 * A recipient is there in every case, so a public note that sent visibleUserIds would fail.
 */
const content: NoteContent = { text: '', useCw: false, cw: null, visibility: 'public', localOnly: false, files: [], poll: null, recipients: [{ id: 'amy' } as UserLite], quoteId: null, account: null }
const setting: NoteSetting = { hashtags: '', namesPlatform: false }
/**
 * These fields are in every request, since they hold a value or an explicit null; the expected
 * fields of a case are laid over them.
 */
const always = { poll: null, pruffoFor: null, localOnly: false, visibility: 'public' }
const poll = { choices: ['', ''], multiple: false }

// The hashtags are split at any whitespace, the wide space included: "cats" gains its sign and
// "#dogs" keeps its own.
it.each<[string, Partial<NoteContent>, Partial<NoteSetting>, object]>([
  ['a text as typed', { text: ' hi ' }, {}, { text: ' hi ' }],
  ['a poll alone', { poll }, {}, { poll }],
  ['an empty warning', { text: 'x', useCw: true }, {}, { text: 'x', cw: '' }],
  ['no warning that is switched off', { text: 'x', cw: 'old' }, {}, { text: 'x' }],
  ['files in their order', { files: ['b', 'a'].map(id => attached({ id } as DriveFile)) }, {}, { fileIds: ['b', 'a'] }],
  ['hashtags alone', {}, { hashtags: ' cats　 #dogs ' }, { text: '#cats #dogs' }],
  ['hashtags after the text', { text: 'x' }, { hashtags: 'cats' }, { text: 'x #cats' }],
  ['recipients of a direct note only', { text: 'x', visibility: 'specified' }, {}, { text: 'x', visibility: 'specified', visibleUserIds: ['amy'] }],
  ['the quoted note before a pasted one', { text: 'x', quoteId: 'q' }, { renote: { id: 'r' } as Note }, { text: 'x', renoteId: 'r' }],
  ['a pasted quote', { text: 'x', quoteId: 'q' }, {}, { text: 'x', renoteId: 'q' }],
  ['where it was sent from', { text: 'x' }, { namesPlatform: true }, { text: 'x', pruffoFor: 'Pruffo for Web' }],
])('sends %s', (_, changes, more, fields) => {
  // The round trip through JSON drops undefined fields and keeps nulls, so what is compared is
  // what JSON would carry.
  const sent = JSON.parse(JSON.stringify(noteBody({ ...content, ...changes }, { ...setting, ...more })))
  expect(sent).toEqual({ ...always, ...fields })
})
