/*
 * Keeps stories that last a day and answers the endpoints that create, list and delete them. The
 * sample data and the create endpoint both store through addStory, which fills in defaults.
 * Reading goes the other way: isShown picks what the caller may see, and storyFor turns a stored
 * record, which holds only ids, into the item that is sent. Nothing here removes an expired story;
 * it merely stops being shown.
 */
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { QuibAudience, StoryEndpoints } from '@/core/api/endpoints/stories'
import type { QuibItem } from '@/core/api/records/story'
import { addFile } from '../drive/drive'
import { fileFor } from '../drive/fileView'
import { samplePictures } from '../drive/samplePictures'
import { member } from '../endpoint'
import { fail } from '../errors'
import { isFollowing } from '../following/relations'
import { newId } from '../ids'
import { noteFor } from '../notes/noteView'
import { oneOf, orNull, recordOf, shortText, text } from '../parameters'
import { Table } from '../table'
import { userLite } from '../users/people'

/**
 * The stored form holds ids where QuibItem has whole objects, so a file, note or person is looked
 * up afresh in storyFor whenever the story is sent.
 */
interface Story extends Pick<QuibItem, 'id' | 'type' | 'content' | 'createdAt'> {
  userId: string
  audience: QuibAudience
  fileId: string | null
  noteId: string | null
  /** of a made-up person's: how old it is at each start */
  hoursAgo?: number
  /**
   * Filled by 'quick-pruffs/user', in the order of first viewing. An id stands here once at most,
   * and the author's own visits aren't added.
   */
  viewerIds: string[]
}

const lifeTime = 24 * 60 * 60_000

export function tables() {
  return {
    stories: new Table<Story>(),
  }
}

export function addSamples(world: World, { personNamed, noteOf, ago }: Samples) {
  // hoursAgo and createdAt come after the spread, so they win over whatever the story brings.
  // Keeping hoursAgo on the record is what lets renewSamples find it again and recompute its time.
  const add = (by: string, hoursAgo: number, story: Partial<Story>) =>
    addStory(world, personNamed(by), { ...story, hoursAgo, createdAt: ago(hoursAgo).toISOString() })
  // The copy gets a new id in place of the sample's, so a picture can be given to several people
  // as separate files.
  const picture = (by: string, name: string) => addFile(world, personNamed(by), { ...samplePictures[name]!.file, id: newId() }).id
  // The lighthouse picture lends the fields that aren't named here, while name, type, url and
  // thumbnail are replaced.
  const moving = (by: string, file: string, type: string) =>
    addFile(world, personNamed(by), { ...samplePictures.lighthouse!.file, id: newId(), name: file, type, url: `/sample/moving/${file}`, thumbnailUrl: null }).id
  add('noor', 5, { type: 'image', content: 'Up before the birds', fileId: picture('noor', 'balloons') })
  add('noor', 4, { type: 'video', content: '', fileId: moving('noor', 'lighthouse.webm', 'video/webm') })
  add('theo', 3, { content: 'The oven is warm. Who brings butter?' })
  add('theo', 2, { type: 'note', noteId: noteOf('welcome').id })
  add('ida', 1, { type: 'gif', content: 'Mood', fileId: moving('ida', 'hello.webp', 'image/webp') })
}

/** After a day there would be none left of those that the instance began with. */
export function renewSamples({ db }: World) {
  // The records are changed in place and keep their ids, so their order in the table stays as it
  // was. A story of 5 hours ago gets the present minus 18,000,000 ms; one without hoursAgo keeps
  // its time.
  for (const story of db.stories) {
    if (story.hoursAgo !== undefined)
      story.createdAt = new Date(Date.now() - story.hoursAgo * 60 * 60_000).toISOString()
  }
}

const color = text

export const endpoints: Answers<StoryEndpoints> = {
  'quick-pruffs/create': member({
    content: shortText,
    customization: recordOf({ backgroundColor: color, textColor: color, filter: orNull(text), effect: orNull(text), channel: oneOf(['public', 'home', 'followers']) }),
  }, ({ content, customization }, { me, ...world }) =>
    storyFor(world, me, addStory(world, me, { content, audience: customization.channel }))),
  'quick-pruffs/timeline': member({}, (_params, { me, ...world }) =>
    world.db.stories.filter(story => isShown(world, me, story)).map(story => storyFor(world, me, story))),
  'quick-pruffs/user': member({ userId: text }, ({ userId }, { me, ...world }) => {
    // Filtering comes before the marking below, so a story that is expired or hidden from the
    // caller gains no viewer.
    const theirs = world.db.stories.filter(story => story.userId === userId && isShown(world, me, story))
    for (const { viewerIds } of theirs) {
      // The includes test keeps the list free of duplicates when somebody looks twice.
      if (userId !== me.id && !viewerIds.includes(me.id))
        viewerIds.push(me.id)
    }
    return theirs.map(story => storyFor(world, me, story))
  }),
  'quick-pruffs/viewers': member({ quibId: text }, ({ quibId }, { me, ...world }) =>
    ownStory(world, me, quibId).viewerIds.flatMap(id => world.db.people.get(id) ?? []).map(person => userLite(world, person))),
  'quick-pruffs/delete': member({ quibId: text }, ({ quibId }, { me, ...world }) =>
    void world.db.stories.delete(ownStory(world, me, quibId).id)),
}

/**
 * The given fields are spread last and override the defaults, even with undefined if a key is
 * present with that value. Each call makes a new viewerIds array, so stories don't share their
 * viewers.
 */
function addStory({ db }: World, { id: userId }: Person, story: Partial<Story>): Story {
  return db.stories.add({
    id: newId(),
    type: 'text',
    content: '',
    createdAt: new Date().toISOString(),
    userId,
    audience: 'public',
    fileId: null,
    noteId: null,
    viewerIds: [],
    ...story,
  })
}

/**
 * In milliseconds since 1970: a story created at 08:00 UTC ends at 08:00 UTC the next day.
 */
const endOf = ({ createdAt }: Story) => Date.parse(createdAt) + lifeTime

/** Everybody sees what is public; the rest is for those who follow. */
function isShown({ db }: World, me: Person, story: Story): boolean {
  // The age is tested first and binds the author too. At the exact moment of its end a story is
  // already gone.
  return endOf(story) > Date.now()
    && (story.userId === me.id || story.audience === 'public' || isFollowing(db, me.id, story.userId))
}

/**
 * An unknown id and somebody else's story lead to the same error, so the answer doesn't tell which
 * it was. Age isn't tested, so authors can still read the viewers of an expired story or delete
 * it.
 */
function ownStory({ db }: World, me: Person, id: string): Story {
  const story = db.stories.get(id)
  return story?.userId === me.id ? story : fail('NO_SUCH_STORY')
}

/**
 * The author must still be among the people, as the lookup below is asserted to succeed. A missing
 * file merely becomes null.
 */
function storyFor(world: World, me: Person, story: Story): QuibItem {
  const { id, type, content, createdAt, userId, fileId, noteId } = story
  const file = world.db.files.get(fileId)
  return {
    id,
    type,
    content,
    file: file ? fileFor(world, file) : null,
    sharedNote: noteFor(world, noteId, me),
    createdAt,
    expiresAt: new Date(endOf(story)).toISOString(),
    user: userLite(world, world.db.people.get(userId)!),
  }
}
