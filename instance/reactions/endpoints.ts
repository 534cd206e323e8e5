import type { Handlers } from '../handlers'
import type { ReactionEndpoints } from '@/core/api/endpoints/reactions'
import { react, unreact } from '../notes/notes'
import { requireNote } from '../notes/noteView'
import { page } from '../paging'
import { userLite } from '../users/people'

export const reactions: Handlers<ReactionEndpoints> = {
  'notes/reactions/create': ({ noteId, reaction }, { me, ...world }) => react(world, me, requireNote(world, noteId, me), reaction),
  'notes/reactions/delete': ({ noteId }, { me, ...world }) => unreact(world, me, requireNote(world, noteId, me)),

  'notes/reactions': ({ noteId, type, ...paging }, { me, ...world }) => {
    const note = requireNote(world, noteId, me)
    const isWanted = (reaction: string) => !type || reaction === type || reaction === type.replace(/^:(\w+):$/, ':$1@.:')
    return page([...note.reactions].reverse(), paging, ({ reaction }) => isWanted(reaction)).flatMap(({ id, userId, reaction }) => {
      const user = world.db.people.get(userId)
      return user ? [{ id, type: reaction, user: userLite(world, user) }] : []
    })
  },
}
