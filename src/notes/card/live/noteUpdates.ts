import type { Note } from '@/core/api/records/note'
import type { NoteUpdate } from '@/core/api/streamChannels'

/** The note after the update. Lists keep the record they gave away, so what changes is replaced, never written into. */
export function applyNoteUpdate(note: Note, update: NoteUpdate, myId: string | undefined): Note {
  switch (update.type) {
    case 'reacted': {
      const { reaction, emoji, userId } = update.body
      const emojis = note.emojis ?? []
      return {
        ...note,
        emojis: emoji && !emojis.some(({ name }) => name === emoji.name) ? [...emojis, emoji] : note.emojis,
        reactions: { ...note.reactions, [reaction]: countOf(note, reaction) + 1 },
        myReaction: userId === myId ? reaction : note.myReaction,
      }
    }
    case 'unreacted': {
      const { reaction, userId } = update.body
      return {
        ...note,
        reactions: { ...note.reactions, [reaction]: Math.max(0, countOf(note, reaction) - 1) },
        myReaction: userId === myId ? null : note.myReaction,
      }
    }
    case 'pollVoted': {
      const { choice: index, userId } = update.body
      if (!note.poll?.choices[index])
        return note
      const choices = note.poll.choices.map((choice, i) => i === index
        ? { ...choice, votes: choice.votes + 1, isVoted: choice.isVoted || userId === myId }
        : choice)
      return { ...note, poll: { ...note.poll, choices } }
    }
    default:
      return note
  }
}

/** The note with all that can change while it's read as a newer record has it. */
export function withLiveState(note: Note, { reactions, myReaction, emojis, poll, repliesCount, renoteCount }: Note): Note {
  return { ...note, reactions, myReaction, emojis, poll, repliesCount, renoteCount }
}

/** What others see of a note that was deleted while they quote or answer it. */
export function withoutContent(note: Note): Note {
  return { ...note, deletedAt: new Date().toISOString(), text: null, cw: null, fileIds: [], files: [], poll: null }
}

function countOf({ reactions }: Note, reaction: string): number {
  return Object.hasOwn(reactions, reaction) ? reactions[reaction]! : 0
}
