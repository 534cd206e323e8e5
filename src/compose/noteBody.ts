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
  return text.split(/\s+/).filter(Boolean).map(word => word.startsWith('#') ? word : `#${word}`).join(' ')
}

/** What of a note the server keeps as it was sent, but for blanks around texts and choices without any. */
function traits({ text, cw, fileIds = [], poll, replyId, renoteId, channelId, visibility = 'public', localOnly = false }: NoteDraftBody | Note): string {
  const choices = poll?.choices.map(choice => (typeof choice === 'string' ? choice : choice.text).trim()).filter(Boolean)
  return JSON.stringify([text?.trim() || null, cw?.trim(), fileIds, choices, poll?.multiple, replyId, renoteId, channelId, visibility, localOnly])
}

/** Whether a note of the server is the one that was sent. A direct one can have got further recipients there. */
export function isSent(sent: NoteDraftBody, note: Note): boolean {
  return traits(sent) === traits(note) && (sent.visibleUserIds ?? []).every(id => note.visibleUserIds?.includes(id))
}
