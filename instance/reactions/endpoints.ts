/*
 * Adds, removes and lists the reactions to a note. Each request first gets the note through
 * `requireNote` for whoever asks, and changes are left to `react` and `unreact`.
 */
import type { Answers } from '../endpoint'
import type { ReactionEndpoints } from '@/core/api/endpoints/reactions'
import { member, visitor } from '../endpoint'
import { react, unreact } from '../notes/notes'
import { requireNote } from '../notes/noteView'
import { page } from '../paging'
import { either, number, optional, paged, text } from '../parameters'
import { userLite } from '../users/people'

export const endpoints: Answers<ReactionEndpoints> = {
  'notes/reactions/create': member({ noteId: text, reaction: text }, ({ noteId, reaction }, { me, ...world }) => react(world, me, requireNote(world, noteId, me), reaction)),
  'notes/reactions/delete': member({ noteId: text }, ({ noteId }, { me, ...world }) => unreact(world, me, requireNote(world, noteId, me))),

  'notes/reactions': visitor({ ...paged, noteId: text, type: optional(text), _cacheKey_: optional(either(number, text)) }, ({ noteId, type, ...paging }, { me, ...world }) => {
    const note = requireNote(world, noteId, me)
    // A plain name also finds the form with a dot for the host: `:cat:` matches `:cat:` and
    // `:cat@.:`. Other types have to match exactly.
    const isWanted = (reaction: string) => !type || reaction === type || reaction === type.replace(/^:(\w+):$/, ':$1@.:')
    // New reactions stand at the end, while `page` wants the newest first; the copy keeps
    // `reverse` from turning the note's own list. People who are gone drop out after paging, so a
    // page can be shorter than its limit.
    return page([...note.reactions].reverse(), paging, ({ reaction }) => isWanted(reaction)).flatMap(({ id, userId, reaction }) => {
      const user = world.db.people.get(userId)
      return user ? [{ id, type: reaction, user: userLite(world, user) }] : []
    })
  }),
}
