/*
 * Checks how applyNoteUpdate changes counts, the own reaction and poll votes, and that the given
 * record stays as it was. Most cases go through a helper that applies updates in order to a
 * fixture, with "me" as the signed-in user.
 */
import type { NoteUpdate } from '@/core/api/streamChannels'
import { expect, it } from 'vitest'
import { noteFixture } from '../noteFixture'
import { applyNoteUpdate } from './noteUpdates'

const party = { name: 'party@.', url: 'https://here.example/party.png' }
const poll = {
  multiple: false,
  expiresAt: null,
  choices: [{ text: 'tea', votes: 2, isVoted: false }, { text: 'coffee', votes: 0, isVoted: false }],
}

/**
 * The conditional type applies Omit to each kind of update by itself, so each type stays paired
 * with its own body.
 */
function after(note: Parameters<typeof noteFixture>[0], ...updates: (NoteUpdate extends infer U ? U extends unknown ? Omit<U, 'id'> : never : never)[]) {
  return updates.reduce((current, update) => applyNoteUpdate(current, { id: 'n1', ...update } as NoteUpdate, 'me'), noteFixture(note))
}

it('counts a reaction, and keeps the picture of a custom emoji once', () => {
  const reacted = { type: 'reacted', body: { reaction: ':party@.:', emoji: party, userId: 'amy' } } as const
  // Both events come from amy: the count goes from none to 1 to 2, while the own reaction stays.
  const note = after({ reactions: { '⭐': 1 }, myReaction: '⭐' }, reacted, reacted)
  expect(Object.entries(note.reactions)).toEqual([['⭐', 1], [':party@.:', 2]])
  expect(note.emojis).toEqual([party])
  expect(note.myReaction).toBe('⭐')
})

it('replaces the own reaction and takes it back', () => {
  // Only the new reaction is counted here; the ⭐ stays at 1 until an event takes it back.
  const note = after({ reactions: { '⭐': 1 }, myReaction: '⭐' }, { type: 'reacted', body: { reaction: '🎉', userId: 'me' } })
  expect(note.myReaction).toBe('🎉')
  expect(after(note, { type: 'unreacted', body: { reaction: '🎉', userId: 'amy' } }).myReaction).toBe('🎉')
  expect(after(note, { type: 'unreacted', body: { reaction: '🎉', userId: 'me' } }).myReaction).toBeNull()
})

it('never counts below zero', () => {
  const unreacted = { type: 'unreacted', body: { reaction: '⭐', userId: 'amy' } } as const
  // The first event already leaves 0 for a reaction that had no entry, and the second stays there.
  expect(after({}, unreacted, unreacted).reactions).toEqual({ '⭐': 0 })
})

it('counts votes without writing into the record it was given', () => {
  const given = noteFixture({ poll })
  const update = { id: 'n1', type: 'pollVoted', body: { choice: 1, userId: 'me' } } as const
  expect(applyNoteUpdate(given, update, 'me').poll?.choices).toEqual([poll.choices[0], { text: 'coffee', votes: 1, isVoted: true }])
  // The fixture holds this same poll object, so a write in place would show here.
  expect(poll.choices[1]).toEqual({ text: 'coffee', votes: 0, isVoted: false })
})

it.each([
  ['a choice that the poll does not have', { poll }, 2],
  ['a note without a poll', {}, 0],
])('ignores a vote for %s', (_, fields, choice) => {
  const given = noteFixture(fields)
  // Index 2 lies just past the two choices.
  expect(applyNoteUpdate(given, { id: 'n1', type: 'pollVoted', body: { choice, userId: 'me' } }, 'me')).toEqual(given)
})
