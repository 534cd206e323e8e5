import type { PollBody } from '@/core/api/endpoints/notes'
import type { DriveFile } from '@/core/api/records/drive'
import type { Note } from '@/core/api/records/note'
import type { UserLite } from '@/core/api/records/user'
import type { NoteVisibility } from '@/core/api/vocabularies'
import type { Attachment } from '@/drive/attachments'
import punycode from 'punycode/'
import { $store } from '@/core/stores/preferences'
import { attached } from '@/drive/attachments'

export interface PostFormProps {
  reply?: Note | null
  /** the note that is quoted */
  renote?: Note | null
  channel?: { id: string, name: string } | null
  /** the text begins with a mention of this user */
  mention?: UserLite
  /** a direct note to this user */
  specified?: UserLite
  initialText?: string
  initialVisibility?: NoteVisibility
  initialFiles?: DriveFile[]
  initialLocalOnly?: boolean
  initialVisibleUsers?: UserLite[]
  /** a deleted note that is written anew */
  initialNote?: Note
  /** no draft is restored */
  instant?: boolean
  /** written by a page from outside: it can't be sent before people have seen it */
  fromOutside?: boolean
  /** part of a page, and so without a cancel button */
  fixed?: boolean
  autofocus?: boolean
}

/** What a note is made of while it is written; its draft keeps just this. */
export interface NoteContent {
  text: string
  useCw: boolean
  cw: string | null
  visibility: NoteVisibility
  localOnly: boolean
  files: Attachment[]
  poll: PollBody | null
  /** of a direct note */
  recipients: readonly UserLite[]
  /** a note whose address was pasted to quote it */
  quoteId: string | null
  /** who posts it; null: the signed-in account */
  account: UserLite | null
}

/** Who sees a note, unless people or its form say something else. */
function usualAudience() {
  const { rememberNoteVisibility, visibility, localOnly, defaultNoteVisibility, defaultNoteLocalOnly } = $store.reactiveState
  return rememberNoteVisibility.value
    ? { visibility: visibility.value, localOnly: localOnly.value }
    : { visibility: defaultNoteVisibility.value, localOnly: defaultNoteLocalOnly.value }
}

/** What a form begins with, from what it was opened for and the preferences. */
export function initialContent({ reply, channel, mention, specified, ...props }: PostFormProps): NoteContent {
  const usual = usualAudience()
  const content: NoteContent = {
    text: mention ? `${mentionOf(mention)} ` : props.initialText ?? '',
    useCw: false,
    cw: null,
    visibility: props.initialVisibility ?? usual.visibility,
    localOnly: props.initialLocalOnly ?? usual.localOnly,
    files: (props.initialFiles ?? []).map(attached),
    poll: null,
    recipients: [],
    quoteId: props.renote ? null : props.initialNote?.renote?.id ?? null,
    account: null,
  }
  if (channel)
    Object.assign(content, { visibility: 'public', localOnly: true })
  if (reply && reply.visibility !== 'public')
    content.visibility = reply.visibility
  if (specified)
    content.visibility = 'specified'
  if ($store.state.keepCw && reply?.cw)
    Object.assign(content, { useCw: true, cw: reply.cw })
  return { ...content, ...props.initialNote && contentOf(props.initialNote) }
}

/** A deleted note as the content of a new one. */
function contentOf({ text, files = [], cw, poll, visibility, localOnly }: Note): Omit<NoteContent, 'recipients' | 'quoteId' | 'account'> {
  return {
    text: text ?? '',
    useCw: cw !== null,
    cw,
    visibility,
    localOnly,
    files: files.map(attached),
    poll: poll
      ? {
          choices: poll.choices.map(choice => choice.text),
          multiple: poll.multiple,
          expiresAt: poll.expiresAt ? Date.parse(poll.expiresAt) : null,
          expiredAfter: poll.expiredAfter,
        }
      : null,
  }
}

/** As it is written in a text: only an ASCII host is read as part of a mention. */
export function mentionOf({ username, host }: Pick<UserLite, 'username' | 'host'>): string {
  return host ? `@${username}@${punycode.toASCII(host)}` : `@${username}`
}
