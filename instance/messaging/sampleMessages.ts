/*
 * Fills the database with the conversations of the made-up people. Each entry is matched with a
 * group by its name, or else split into two usernames, and its samples become stored messages in
 * the order they stand. The people and groups must exist beforehand: an unknown group name would
 * be taken for a pair. Records are added directly, without announceMessage, so no window is told.
 */
import type { Samples } from '../sampleWorld'
import type { World } from '../world'
import type { StoredMessage } from './messages'
import { membersOf } from '../collections/groups'
import { samplePictures } from '../drive/samplePictures'
import { newId } from '../ids'

/**
 * The samples of a conversation stand from the oldest to the newest, which `answers` relies on.
 */
interface Sample {
  by: string
  hoursAgo: number
  text?: string
  /**
   * A key of samplePictures; each use adds a file of its own to the database.
   */
  picture?: string
  /** how many messages before it stands what it answers */
  answers?: number
  /**
   * By username, so a person can give one reaction to a sample message.
   */
  reactions?: Record<string, string>
  /**
   * Between two people it leaves isRead false; in a group only the writer then counts as having
   * read it.
   */
  isUnread?: boolean
}

/** Conversations of the made-up people, by a group's name or by whom they are between. */
const conversations: Record<string, Sample[]> = {
  'mira, noor': [
    { by: 'noor', hoursAgo: 50, text: 'Are the otters back at the bridge?' },
    { by: 'mira', hoursAgo: 49.9, text: 'Two of them! Since Tuesday.' },
    { by: 'mira', hoursAgo: 49.88, text: 'They sleep until nine, like everybody sensible.' },
    { by: 'noor', hoursAgo: 26, text: 'Then I can have breakfast first 🎉', reactions: { mira: '😂' } },
    { by: 'noor', hoursAgo: 25.9, picture: 'dawn', text: 'This was last week, from the same spot.' },
    { by: 'mira', hoursAgo: 25.5, answers: 1, text: 'Oh. That one should hang on a wall.', reactions: { noor: '❤️' } },
    { by: 'noor', hoursAgo: 2, text: 'I\'ve put a few more here: https://example.com/noor/river\nTell me which you like.' },
    { by: 'noor', hoursAgo: 1.9, text: 'Tomorrow at nine?', isUnread: true },
  ],
  'theo, mira': [
    { by: 'theo', hoursAgo: 30, text: 'I have looked at the report about the weather bot.' },
    { by: 'theo', hoursAgo: 29.9, text: 'It only said that it rains. It did rain.' },
    { by: 'mira', hoursAgo: 29, text: 'Case closed, then. Thank you!' },
  ],
  'ida, noor': [
    { by: 'ida', hoursAgo: 9, text: 'Can I draw your rabbit?' },
    { by: 'noor', hoursAgo: 8.5, text: 'If he holds still.' },
    { by: 'ida', hoursAgo: 8, text: 'He didn\'t.', isUnread: true },
  ],
  'Sunday walk': [
    { by: 'noor', hoursAgo: 28, text: 'Same bench, same time?' },
    { by: 'theo', hoursAgo: 27.5, text: 'I bring bread.', picture: 'bread', reactions: { noor: '❤️', mira: '❤️', ida: '😮' } },
    { by: 'ida', hoursAgo: 27, text: 'I bring the cat. She decides how far we get.' },
    { by: 'mira', hoursAgo: 26.5, answers: 1, text: 'To the first puddle, if I know her.' },
    { by: 'theo', hoursAgo: 3, text: 'It may rain. I ask the bot.', isUnread: true },
  ],
}

export function addSamples({ db }: World, { personNamed, ago }: Samples) {
  const idOf = (username: string) => personNamed(username).id
  for (const [name, samples] of Object.entries(conversations)) {
    const group = db.groups.find(group => group.name === name)
    // 'mira, noor' becomes ['mira', 'noor'], and the recipient is whichever of them didn't write.
    // The separator has to be a comma and a space.
    const pair = group ? [] : name.split(', ')
    const written: StoredMessage[] = []
    for (const { by, hoursAgo, text = null, picture, answers, reactions = {}, isUnread = false } of samples) {
      const createdAt = ago(hoursAgo)
      // The file belongs to the writer, as it must for a message sent through the endpoint.
      const file = picture && db.files.add({ ...samplePictures[picture]!.file, id: newId(), userId: idOf(by), createdAt: createdAt.toISOString() })
      // The id is made from the time of writing instead of the present, since markMessagesRead's
      // callers compare ids to tell what lies further back. The argument is built before push adds
      // it, so with `answers: 1` written.at(-1) is the message just before: Mira's line about the
      // wall answers Noor's picture.
      written.push(db.messages.add({
        id: newId(createdAt.getTime()),
        createdAt: createdAt.toISOString(),
        userId: idOf(by),
        ...(group ? { groupId: group.id } : { recipientId: idOf(pair.find(username => username !== by)!) }),
        text,
        isRead: !group && !isUnread,
        fileId: file ? file.id : undefined,
        replyId: answers ? written.at(-answers)!.id : undefined,
        readerIds: group ? isUnread ? [idOf(by)] : membersOf(group) : [],
        reactions: Object.entries(reactions).map(([username, reaction]) => ({ userId: idOf(username), reaction })),
      }))
    }
  }
}
