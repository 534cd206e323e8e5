/*
 * Turns the query of a share request into props for the post form. readShareRequest builds the
 * text with sharedText, then looks up recipients, reply, renote and files one after another over
 * the API. A lookup that fails leaves out that one item and the rest goes on, so a bad id doesn't
 * cost the text.
 */
import type { PostFormProps } from '../noteContent'
import type { DriveFile } from '@/core/api/records/drive'
import type { Note } from '@/core/api/records/note'
import type { UserLite } from '@/core/api/records/user'
import { apiRequest, isAPIError } from '@/core/api/request'
import { noteVisibilities } from '@/core/api/vocabularies'
import { showError } from '@/core/popups/dialogs'
import { parseAcct } from '@/core/text/acct'
import { i18n } from '@/locales/i18n'

/** The text of a note that shares something. Some apps repeat the title at the beginning of the text. */
export function sharedText(title: string, text: string, url: string): string {
  const repetition = `${title}.\n`
  // For the title "T", the text "T.\nmore" leaves "more", the text "T" leaves nothing, and any
  // other text stays whole, with a newline to part it from the url.
  const body = title && text.startsWith(repetition) ? text.slice(repetition.length) : text && text !== title ? `${text}\n` : ''
  // Without a url a newline is left at the end, which trim takes off: the title "T" alone gives "[
  // T ]".
  return `${title ? `[ ${title} ]\n` : ''}${body}${url}`.trim()
}

/** What the post form begins with when another app or site sends something to share. */
export async function readShareRequest(query: URLSearchParams): Promise<PostFormProps> {
  const get = (name: string) => query.get(name) ?? ''
  // Splitting an empty string gives one empty entry. The filter drops it, so an absent parameter
  // gives an empty list.
  const list = (name: string) => get(name).split(',').filter(Boolean)
  // Only 1 and 0 decide. Anything else stays undefined, which is kept apart from false.
  const localOnly = get('localOnly')
  const form: PostFormProps = {
    initialText: sharedText(get('title'), get('text'), get('url')),
    initialVisibility: noteVisibilities.find(visibility => visibility === get('visibility')),
    initialLocalOnly: localOnly === '1' ? true : localOnly === '0' ? false : undefined,
  }

  if (form.initialVisibility === 'specified') {
    form.initialVisibleUsers = await findUsers([
      ...list('visibleUserIds').map(userId => ({ userId })),
      ...list('visibleAccts').map(parseAcct).map(({ username, host }) => ({ username, host: host ?? undefined })),
    ])
  }
  form.reply = await findNote(get('replyId'), get('replyUri')).catch(tellItIsGone)
  form.renote = await findNote(get('renoteId'), get('renoteUri')).catch(tellItIsGone)
  form.initialFiles = await findFiles(list('fileIds'))
  return form
}

async function findUsers(queries: ({ userId: string } | { username: string, host?: string })[]): Promise<UserLite[]> {
  // A failure becomes an empty list, which flat removes. A rejection would fail Promise.all and
  // lose the users that were found.
  const users = await Promise.all(queries.map(query => apiRequest('users/show', query).catch(() => {
    console.error(`Invalid user query: ${JSON.stringify(query)}`)
    return []
  })))
  return users.flat()
}

async function findNote(noteId: string, uri: string): Promise<Note | undefined> {
  // The id wins when both are given, and the uri is then not looked at.
  if (noteId)
    return apiRequest('notes/show', { noteId })
  if (!uri)
    return undefined
  const { type, object } = await apiRequest('ap/show', { uri })
  return type === 'Note' ? object : undefined
}

/** What was to be shared can still be written. */
function tellItIsGone(error: unknown): undefined {
  showError(error, isAPIError(error) && error.code === 'NO_SUCH_NOTE' ? { text: i18n.ts.deletedNote } : {})
}

async function findFiles(fileIds: string[]): Promise<DriveFile[]> {
  const files = await Promise.all(fileIds.map(fileId => apiRequest('drive/files/show', { fileId }).catch(() => {
    console.error(`Failed to fetch a file ${fileId}`)
    return []
  })))
  return files.flat()
}
