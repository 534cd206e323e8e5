/*
 * Keeps the list of people in content.recipients. Those whom the props name in full are added at
 * once; those known only by id wait for the draft and are looked up unless it is a resumed one.
 * People are compared by handle in lower case, and missingMentions follows the text to tell who is
 * mentioned but not yet on the list.
 */
import type { NoteContent, PostFormProps } from './noteContent'
import type { UserLite } from '@/core/api/records/user'
import { computed } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { host as ownHost } from '@/core/instance/address'
import { parsedText } from '@/notes/markup/parsedText'
import { extractMentions } from '@/notes/markup/parser/ofmApi'
import { mentionOf } from './noteContent'

type Person = Pick<UserLite, 'username' | 'host'>

/** The same for everybody who is meant, however their name is typed. */
const handleOf = (person: Person) => mentionOf(person).toLowerCase()

/** Who receives a direct note: those whom its draft names, if there is one, or else whom the form was opened for. */
export function useRecipients({ initialVisibleUsers = [], reply, specified, initialNote }: PostFormProps, content: NoteContent, draft: Promise<{ isResumed: boolean }>) {
  const isRecipient = (person: Person) => content.recipients.some(user => handleOf(user) === handleOf(person))

  function addRecipient(user: UserLite) {
    // A new array instead of a push, which would go unnoticed where content is only shallowly
    // reactive.
    if (!isRecipient(user))
      content.recipients = [...content.recipients, user]
  }

  function removeRecipient(user: UserLite) {
    // Compares objects, not handles: it takes the very user from the list, and an equal copy
    // removes nobody.
    content.recipients = content.recipients.filter(other => other !== user)
  }

  async function addById(userIds: string[]) {
    if (userIds.length && !(await draft).isResumed)
      (await apiRequest('users/show', { userIds })).forEach(addRecipient)
  }

  initialVisibleUsers.forEach(addRecipient)
  if (specified)
    addRecipient(specified)
  if (reply?.visibility === 'specified' && reply.userId !== $i?.id)
    addRecipient(reply.user)
  // Comes after the additions above, so whoever they brought isn't looked up again. The ids [a, b]
  // and [b, c] of both notes end as a, b, c.
  const others = [reply, initialNote]
    .flatMap(note => note?.visibility === 'specified' ? note.visibleUserIds ?? [] : [])
    .filter(id => id !== $i?.id && !content.recipients.some(user => user.id === id))

  /** Resolves when everybody is there that the form was opened for. */
  const recipientsKnown = addById([...new Set(others)]).catch(error => console.warn('Recipients could not be looked up:', error))

  // A mention with this server's own host is given null, like a local user, or it would seem
  // missing although the person is there.
  const missingMentions = computed(() => content.visibility === 'specified'
    ? extractMentions(parsedText(content.text))
        .map(({ username, host }): Person => ({ username, host: host?.toLowerCase() === ownHost ? null : host }))
        .filter(person => !isRecipient(person))
    : [])

  async function addMentionedRecipients() {
    // Whoever can't be found is passed over and stays in missingMentions. Somebody mentioned twice
    // is asked for twice but added once.
    await Promise.all(missingMentions.value.map(({ username, host }) =>
      apiRequest('users/show', { username, host: host ?? undefined }).then(addRecipient, () => {})))
  }

  return { addRecipient, removeRecipient, recipientsKnown, missingMentions, addMentionedRecipients }
}
