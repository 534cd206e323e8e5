import type { NoteContent, PostFormProps } from './noteContent'
import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import type { Note } from '@/core/api/records/note'
import { platformName } from '@/core/platform/platform'
import { filesOf } from '@/drive/attachments'

export interface NoteSetting extends Pick<PostFormProps, 'reply' | 'renote' | 'channel'> {
  /** added to the text, as typed into their own field */
  hashtags: string
  /** whether the note tells from what it was sent */
  namesPlatform: boolean
}

const platformLabels = { ios: 'iOS', android: 'Android', web: 'Web' }

/** The request that posts a note. A field without a value is left out, except where the server expects a null. */
export function noteBody(content: NoteContent, setting: NoteSetting): NoteDraftBody {
  const fileIds = filesOf(content.files).map(({ id }) => id)
  const { poll, useCw, cw, localOnly, visibility, recipients, quoteId } = content
  const { reply, renote, channel, namesPlatform } = setting
  return {
    text: [content.text, asHashtags(setting.hashtags)].filter(Boolean).join(' ') || undefined,
    fileIds: fileIds.length ? fileIds : undefined,
    replyId: reply?.id,
    renoteId: renote?.id ?? quoteId ?? undefined,
    channelId: channel?.id,
    poll,
    pruffoFor: namesPlatform ? `Pruffo for ${platformLabels[platformName]}` : null,
    cw: useCw ? cw ?? '' : undefined,
    localOnly,
    visibility,
    visibleUserIds: visibility === 'specified' ? recipients.map(user => user.id) : undefined,
  }
}

function asHashtags(text: string): string {
  return text.split(' ').map(word => word.trim()).filter(Boolean).map(word => word.startsWith('#') ? word : `#${word}`).join(' ')
}

/** Whether a note of the server is the one that was sent. Its files can be copies, for another account. */
export function isSame({ text, fileIds = [], poll, replyId, renoteId }: NoteDraftBody, note: Note): boolean {
  const written = (choices: string[] = []) => choices.map(choice => choice.trim()).filter(Boolean).join('\n')
  return (text ?? '').trim() === (note.text ?? '').trim()
    && fileIds.length === (note.files ?? []).length
    && written(poll?.choices) === written(note.poll?.choices.map(({ text }) => text))
    && (replyId ?? null) === note.replyId
    && (renoteId ?? null) === note.renoteId
}
