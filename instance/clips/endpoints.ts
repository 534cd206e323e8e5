/*
 * Answers the requests about clips, the named collections of notes that people keep. A clip is
 * stored with the ids of its notes, and clipFor turns it into what is shown, with its owner but
 * without those ids. Reading goes through isOpenTo, which admits everybody to a public clip and
 * only the owner to a private one. Changing goes through ownClip, which admits the owner alone.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { ClipEndpoints } from '@/core/api/endpoints/clips'
import type { Clip } from '@/core/api/records/collections'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { requireNote } from '../notes/noteView'
import { page, wholeOr } from '../paging'
import { optional, orNull, paged, requireName, shortText, text, yesOrNo } from '../parameters'
import { Table } from '../table'
import { notesPage } from '../timelines/timelines'
import { userLite } from '../users/people'

/**
 * The user is left out of what is stored and looked up when a clip is shown, so it follows changes
 * to the person.
 */
export function tables() {
  return {
    clips: new Table<Omit<Clip, 'user'> & { noteIds: string[] }>(),
  }
}

/**
 * Has both public and private clips, and puts 'buttons' in two of them, so that asking for the
 * clips of one note finds several.
 */
export function addSamples({ db }: World, { personNamed, noteOf }: Samples) {
  db.clips.add({ id: newId(), name: 'Good words', description: 'To read again.', isPublic: true, userId: personNamed('mira').id, noteIds: [noteOf('euler').id, noteOf('buttons').id] })
  db.clips.add({ id: newId(), name: 'Bread', description: null, isPublic: false, userId: personNamed('mira').id, noteIds: [noteOf('bread').id] })
  db.clips.add({ id: newId(), name: 'Words for the wall', description: 'Printed **large**, next to the window. #design', isPublic: true, userId: personNamed('noor').id, noteIds: [noteOf('buttons').id, noteOf('tiny').id] })
}

export const endpoints: Answers<ClipEndpoints> = {
  'clips/list': member(paged, (paging, { me, ...world }) =>
    page(world.db.clips, wholeOr(paging), ({ userId }) => userId === me.id).map(clip => clipFor(world, clip))),
  'notes/clips': visitor({ ...paged, noteId: text }, ({ noteId, ...paging }, { me, ...world }) => {
    // Called only for its refusal: whoever can't see the note isn't told which clips hold it.
    requireNote(world, noteId, me)
    return page(world.db.clips, wholeOr(paging), clip =>
      clip.noteIds.includes(noteId) && isOpenTo(clip, me)).map(clip => clipFor(world, clip))
  }),
  'users/clips': visitor({ ...paged, userId: text }, ({ userId, ...paging }, { me, ...world }) =>
    page(world.db.clips, paging, clip => clip.userId === userId && isOpenTo(clip, me)).map(clip => clipFor(world, clip))),
  'clips/show': visitor({ clipId: text }, ({ clipId }, { me, ...world }) => clipFor(world, requireClip(world.db, me, clipId))),
  'clips/notes': visitor({ ...paged, clipId: text }, ({ clipId, ...paging }, { me, ...world }) => {
    // Refuses first if the clip is private to somebody else.
    const { noteIds } = requireClip(world.db, me, clipId)
    // The ids serve as a filter over the notes, so the order in which they were clipped has no say
    // in the page.
    return notesPage(world, me, paging, ({ id }) => noteIds.includes(id))
  }),

  'clips/create': member({ name: shortText, description: optional(orNull(text)), isPublic: optional(yesOrNo) }, ({ name, description, isPublic }, { me, ...world }) => {
    // Runs before the clip is added, so a refused name leaves nothing behind.
    requireName(name)
    return clipFor(world, world.db.clips.add({
      id: newId(),
      name,
      description: description ?? null,
      isPublic: isPublic ?? false,
      userId: me.id,
      noteIds: [],
    }))
  }),
  'clips/update': member({ clipId: text, name: shortText, description: orNull(text), isPublic: yesOrNo }, ({ clipId, ...settings }, { me, db }) => {
    // Both checks come before anything is assigned. `settings` holds just the three fields of the
    // form, so the owner and the notes stay untouched.
    requireName(settings.name)
    Object.assign(ownClip(db, me, clipId), settings)
  }),
  'clips/delete': member({ clipId: text }, ({ clipId }, { me, db }) => void db.clips.delete(ownClip(db, me, clipId).id)),
  'clips/add-note': member({ clipId: text, noteId: text }, ({ clipId, noteId }, { me, ...world }) => {
    const clip = ownClip(world.db, me, clipId)
    // One can clip only what one can see, somebody else's notes included.
    const { id } = requireNote(world, noteId, me)
    // Keeps each note in a clip at most once.
    if (clip.noteIds.includes(id))
      fail('ALREADY_CLIPPED')
    clip.noteIds.push(id)
  }),
  'clips/remove-note': member({ clipId: text, noteId: text }, ({ clipId, noteId }, { me, db }) => {
    const clip = ownClip(db, me, clipId)
    // Removing a note that isn't in the clip changes nothing and is no error. The note itself
    // isn't looked up, so one that has since vanished can still be taken out.
    clip.noteIds = clip.noteIds.filter(id => id !== noteId)
  }),
}

/**
 * Expects the owner to be in the table of people. noteIds isn't copied, so a clip in a list
 * doesn't give away notes that the reader may not see.
 */
function clipFor(world: World, { id, name, description, isPublic, userId }: Omit<Clip, 'user'>): Clip {
  return { id, name, description, isPublic, userId, user: userLite(world, world.db.people.get(userId)!) }
}

/**
 * For a visitor `me?.id` is undefined and matches no owner, which leaves the public clips.
 */
function isOpenTo({ isPublic, userId }: Pick<Clip, 'isPublic' | 'userId'>, me: Person | null) {
  return isPublic || userId === me?.id
}

/**
 * A private clip gets the same refusal as one that doesn't exist, so a stranger can't tell the two
 * apart.
 */
function requireClip(db: Database, me: Person | null, clipId: string) {
  const clip = db.clips.get(clipId)
  return clip && isOpenTo(clip, me) ? clip : fail('NO_SUCH_CLIP')
}

/**
 * Stricter than requireClip: somebody else's clip is refused even when it's public. Gives the
 * stored clip itself, which callers change in place.
 */
function ownClip(db: Database, me: Person, clipId: string) {
  const clip = db.clips.get(clipId)
  return clip?.userId === me.id ? clip : fail('NO_SUCH_CLIP')
}
