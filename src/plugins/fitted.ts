import type { Note } from '@/core/api/records/note'
import { isRecord } from '@/core/isRecord'

type Entry = Record<string, unknown>
/** What becomes of a field: the script's value, as far as a card can draw it, or what was there. */
type Fit = (after: unknown, before: unknown) => unknown

const hasTexts = (...names: string[]) => (value: unknown) => isRecord(value) && names.every(name => typeof value[name] === 'string')

const stays: Fit = (_, before) => before
const text: Fit = (after, before) => typeof after === 'string' ? after : before
const orNothing = (fit: Fit): Fit => (after, before) => after === null ? null : fit(after, before)
function listOf(isItem: (value: unknown) => boolean): Fit {
  return (after, before) =>
    after === null ? [] : Array.isArray(after) ? after.filter(isItem) : before
}
function recordOf(fits: Record<string, Fit>): Fit {
  return (after, before) =>
    isRecord(after) && isRecord(before) ? merged(before, after, fits) : before
}

const fileList = listOf(hasTexts('id', 'type', 'url'))
/** Whoever adds a picture needn't know how large it is. */
const files: Fit = (after, before) =>
  (fileList(after, before) as Entry[] | undefined)?.map(file => ({ ...file, properties: isRecord(file.properties) ? file.properties : {} }))
const emojis = listOf(hasTexts('name', 'url'))
const counts: Fit = (after, before) =>
  after === null ? {} : isRecord(after) ? Object.fromEntries(Object.entries(after).filter(([, count]) => typeof count === 'number')) : before
const poll: Fit = (after, before) =>
  isRecord(after) && Array.isArray(after.choices) ? { ...after, choices: after.choices.filter(hasTexts('text')) } : before

/** Which note it is, and whose, is no script's to say. */
const fieldsOfNote: Record<string, Fit> = {
  id: stays,
  createdAt: stays,
  userId: stays,
  visibility: stays,
  user: recordOf({ id: stays, username: stays, host: stays, name: orNothing(text), emojis, avatarDecorations: listOf(hasTexts('url')) }),
  text: orNothing(text),
  cw: orNothing(text),
  fileIds: listOf(id => typeof id === 'string'),
  files,
  emojis,
  reactions: counts,
  poll: orNothing(poll),
  channel: orNothing(recordOf({ id: stays, name: text })),
  renote: orNothing((after, before) => recordOf(fieldsOfNote)(after, before)),
  reply: orNothing((after, before) => recordOf(fieldsOfNote)(after, before)),
}

function merged(before: Entry, after: Entry, fits: Record<string, Fit>): Entry {
  const changed = Object.entries(after).map(([name, value]) => [name, Object.hasOwn(fits, name) ? fits[name]!(value, before[name]) : value])
  return { ...before, ...Object.fromEntries(changed) }
}

/** A note as a script has made it, but for what its card can't do without. */
export function fitted(before: Note, after: object): Note {
  return merged({ ...before }, { ...after }, fieldsOfNote) as unknown as Note
}
