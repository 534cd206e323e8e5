import type { NoteContent, PostFormProps } from './noteContent'
import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import { platformName } from '@/core/platform/platform'

export interface NoteSetting extends Pick<PostFormProps, 'reply' | 'renote' | 'channel'> {
  /** added to the text, as typed into their own field */
  hashtags: string
  /** whether the note tells from what it was sent */
  namesPlatform: boolean
}

const platformLabels = { ios: 'iOS', android: 'Android', web: 'Web' }

/** The request that posts a note. A field without a value is left out, except where the server expects a null. */
export function noteBody(content: NoteContent, setting: NoteSetting): NoteDraftBody {
  const { files, poll, useCw, cw, localOnly, visibility, recipients, quoteId } = content
  const { reply, renote, channel, namesPlatform } = setting
  return {
    text: [content.text, asHashtags(setting.hashtags)].filter(Boolean).join(' ') || undefined,
    fileIds: files.length ? files.map(file => file.id) : undefined,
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
