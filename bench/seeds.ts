/*
 * Fills an instance with people and then with notes, the later ones newer. One generator, begun
 * with 7, picks authors, lengths, words and pictures, so the order of its calls is part of the
 * data: one draw more or less shifts whatever is drawn after it. The dates still follow the clock.
 */
import type { Instance } from '../instance'
import { samplePictures } from '../instance/drive/samplePictures'
import { newId } from '../instance/ids'

const people = 50
const notes = 2000
const words = 'river morning coffee :otter: @person7 #garden slowly **bright** window train with the and a of under paper lantern 🌱 never again https://example.com/page bread quiet ✨ letters because tomorrow'.split(' ')

/** The same numbers at each run, so that runs can be compared. */
function sequence(seed: number) {
  return (below: number) => {
    // The product stays below 2^53 and is therefore exact. A seed of 0 would stay 0 for good; 7
    // becomes 337897, from which next(50) gives 47.
    seed = (seed * 48271) % 2147483647
    return seed % below
  }
}

/** 2,000 notes of 1 to 400 characters from 50 people: every third with a picture, some with polls, warnings and quotes. */
export function seedNotes(instance: Instance) {
  const next = sequence(7)
  const { db } = instance.world
  const authors = Array.from({ length: people }, (_, index) =>
    instance.addUser({ username: `person${index}`, name: `Person ${index}`, avatarUrl: `/sample/face-${['fox', 'bear', 'cat', 'otter'][index % 4]}.webp` }).user)
  const pictures = Object.values(samplePictures)
  const start = Date.now() - notes * 60_000
  let quoted: string | undefined
  for (let index = 0; index < notes; index++) {
    const author = authors[next(people)]!
    const length = 1 + next(400)
    let text = ''
    while (text.length < length)
      text += `${words[next(words.length)]} `
    const fileIds = index % 3
      ? []
      : [db.files.add({
          ...pictures[next(pictures.length)]!.file,
          id: newId(),
          userId: author.id,
          createdAt: new Date().toISOString(),
        }).id]
    const note = instance.addNote({
      by: author.username,
      createdAt: new Date(start + index * 60_000),
      text: text.slice(0, length).trim() || 'a',
      fileIds,
      cw: index % 25 === 0 ? 'A warning' : undefined,
      renoteId: index % 20 === 0 ? quoted : undefined,
      poll: index % 30 === 1 ? { choices: ['One', 'Two', 'Three'], multiple: false } : undefined,
    })
    // Kept for the next turn: note 20 quotes note 19, while note 0 has nothing before it to quote.
    quoted = note.id
  }
}
