/*
 * Builds a made-up world in an empty instance, in an order that matters: people, who follows whom,
 * notes with their reactions and votes, then the samples of each subject. Two maps, people by
 * username and notes by key, let later samples refer to earlier ones. Notes and answers are
 * written under a clock set back by `at`, so that they seem to have come about over time. At the
 * end, older news is marked as read.
 */
import type { StoredNote } from './notes/records'
import type { SampleNote } from './notes/sampleNotes'
import type { Person } from './users/records'
import type { World } from './world'
import { randomText } from './account/credentials'
import { at } from './clock'
import { addFile } from './drive/drive'
import { blurhashOfFace, samplePictures } from './drive/samplePictures'
import { remoteEmojis } from './emojis/sampleEmojis'
import { newId } from './ids'
import { createNote, react, vote } from './notes/notes'
import { notes } from './notes/sampleNotes'
import * as subjects from './subjects'
import { createPerson } from './users/people'
import { follows, people } from './users/samplePeople'

const hour = 60 * 60_000
const day = 24 * hour

/** What the samples of a subject build on. */
export interface Samples {
  personNamed: (username: string) => Person
  /** a sample note by its key */
  noteOf: (key: string) => StoredNote
  /** `at(ago(5), () => createNote(…))` writes a note five hours ago */
  ago: (hours: number) => Date
  /** puts one of the sample pictures into somebody's drive, and gives its id there */
  addPicture: (owner: Person, picture: string) => string
}

/** Fills an empty instance with the made-up people and their notes, then with what each subject adds. */
export function addSampleWorld(world: World) {
  const { db } = world
  remoteEmojis.forEach(emoji => db.remoteEmojis.add({ ...emoji, id: newId() }))

  // Taken once, so that all distances in time are measured from the same moment.
  const start = Date.now()
  const ago = (hours: number) => new Date(start - hours * hour)
  const byName = new Map<string, Person>()
  for (const { face, banner, joinedDaysAgo, ...person } of people) {
    // Only people of this instance get a password and an entry in `samplePasswords`; those with a
    // host have neither.
    const password = person.host ? undefined : randomText(5)
    byName.set(person.username, createPerson(world, {
      ...person,
      password,
      avatarUrl: face ? `/sample/face-${face}.webp` : null,
      avatarBlurhash: face ? blurhashOfFace(face) : null,
      bannerUrl: banner ? `/sample/${banner}.webp` : null,
      createdAt: new Date(start - joinedDaysAgo * day).toISOString(),
    }))
    if (password)
      db.samplePasswords.add({ id: newId(), username: person.username, password })
  }
  // The names in the samples must be right: an unknown one gives undefined, and reading its `id`
  // throws.
  const named = (username: string) => byName.get(username)!

  for (const [follower, followees] of follows)
    followees.forEach(followee => db.follows.add({ id: newId(), fromId: named(follower).id, toId: named(followee).id }))
  db.followRequests.add({ id: newId(), fromId: named('noor').id, toId: named('jonas').id })

  // Fills up while the notes are written, so a reply, quote or echo must stand in the list after
  // the note that it refers to.
  const written = new Map<string, StoredNote>()
  for (const sample of notes) {
    const note = at(ago(sample.hoursAgo), () => writeNote(world, named(sample.by), sample, written, named))
    if (sample.key)
      written.set(sample.key, note)
    // Answers come a little after the note and still before now: for a note of 100 hours ago, they
    // are 97 hours old.
    at(ago(sample.hoursAgo * 0.97), () => respond(world, note, sample, [...byName.values()]))
  }

  named('mira').pinnedNoteIds = [written.get('welcome')!.id]
  named('noor').pinnedNoteIds = [written.get('dawn')!.id]

  const samples: Samples = { personNamed: named, noteOf: key => written.get(key)!, ago, addPicture: (owner, picture) => addPicture(world, owner, picture) }
  // Comes after people and notes because the subjects look both up. Not every subject has samples.
  for (const subject of Object.values(subjects)) {
    if ('addSamples' in subject)
      subject.addSamples(world, samples)
  }

  // Yesterday's news has been read.
  db.notifications.filter(({ createdAt }) => createdAt < ago(13).toISOString()).forEach(notification => notification.isRead = true)
  // What counts is the age of the note, not that of the mark. ISO dates of the same form sort as
  // text in the order of time.
  db.unreadNotes.filter(({ noteId }) => db.notes.get(noteId)!.createdAt < ago(13).toISOString()).forEach(({ id }) => db.unreadNotes.delete(id))
}

function writeNote(world: World, author: Person, sample: SampleNote, written: Map<string, StoredNote>, named: (username: string) => Person) {
  // No key gives no id, but a key that isn't written yet throws.
  const idOf = (key: string | undefined) => key && written.get(key)!.id
  const note = createNote(world, author, {
    text: sample.text ?? null,
    cw: sample.cw ?? null,
    visibility: sample.visibility,
    visibleUserIds: sample.to?.map(username => named(username).id),
    replyId: idOf(sample.reply),
    renoteId: idOf(sample.quote ?? sample.echo),
    fileIds: sample.pictures?.map(picture => addPicture(world, author, picture, sample.sensitive)),
    pruffoFor: sample.pruffoFor,
    poll: sample.poll && { choices: sample.poll.choices, multiple: sample.poll.multiple ?? false },
  })
  // The poll given above has only its choices and whether several may be chosen, so its end is set
  // on the finished note.
  if (note.poll && sample.poll?.endsInHours)
    note.poll.expiresAt = new Date(Date.now() + sample.poll.endsInHours * hour).toISOString()
  note.recommendedAs = sample.recommendedAs
  if (author.host)
    note.url = `https://${author.host}/notes/${note.id}`
  return note
}

function addPicture(world: World, owner: Person, picture: string, isSensitive = false): string {
  // Each use gets a file of its own with a new id, even where two notes show the same picture.
  const { file, description } = samplePictures[picture]!
  return addFile(world, owner, { ...file, id: newId(), isSensitive, comment: description }).id
}

/** Reactions and votes come from the others in turn. */
function respond(world: World, note: StoredNote, { reactions = {}, poll }: SampleNote, everybody: Person[]) {
  const others = everybody.filter(({ id }) => id !== note.userId)
  // Starting at the length of the text lets notes begin with different people, yet the same ones
  // each time. With 12 others and 30 characters, the first is number 30 % 12 = 6, then 7 and so
  // on, around the end to 0.
  let next = note.text?.length ?? 0
  const nextPerson = () => others[next++ % others.length]!
  for (const [reaction, count] of Object.entries(reactions)) {
    for (let index = 0; index < count; index++) {
      const person = nextPerson()
      // One reaction for each person. Whoever is skipped still uses up a turn, so the count is the
      // most that there can be: seven wanted from five others give five.
      if (note.reactions.some(({ userId }) => userId === person.id))
        continue
      // Nobody here can choose an emoji of another instance; its own people can.
      if (reaction.includes('.example'))
        note.reactions.push({ id: newId(), userId: person.id, reaction })
      else
        react(world, person, note, reaction)
    }
  }
  poll?.votes.forEach((count, choice) => {
    for (let index = 0; index < count; index++) {
      const person = nextPerson()
      // Looks through all choices, so each person votes once here, even in a poll that allows
      // several.
      if (!note.poll!.choices.some(({ voterIds }) => voterIds.includes(person.id)))
        vote(world, person, note, choice)
    }
  })
}
