import type { DriveFile } from '@/core/api/records/drive'
import type { MessagingMessage } from '@/core/api/records/messaging'
import type { Sending } from '@/core/drafts/Unanswered'
import type { Attachment } from '@/drive/attachments'
import { $i } from '@/core/account/account'
import { isLater } from '@/core/drafts/Unanswered'
import { attachable, filesOf, isComing } from '@/drive/attachments'

/** A message as the server is asked for it. */
export interface Outgoing {
  text?: string
  fileId?: string
  replyId?: string
}

export type SentMessage = Outgoing & Sending

/** What stands in the composer, or has been sent from there and isn't with the server yet. */
export interface ChatContent {
  text: string
  files: Attachment[]
  reply: MessagingMessage | null
  /** what went out of it, though nobody has told whether it got there */
  unanswered: readonly SentMessage[]
}

/** Its files are in the drive. */
export type StoredContent = Omit<ChatContent, 'files'> & { files: DriveFile[] }

export const emptyContent = (): ChatContent => ({ text: '', files: [], reply: null, unanswered: [] })
export const isEmpty = ({ text, files }: Pick<ChatContent, 'text'> & { files: unknown[] }): boolean => !text.trim() && !files.length

/** Whether nothing more has to come before something of it can go out, or be asked for. */
export const isReady = ({ files: [file], unanswered }: ChatContent): boolean => !file || !isComing(file) || unanswered.length > 0

/** The next message of it: each carries one file, and the first has the text and the reply, too. */
export function firstMessage({ text, files, reply }: ChatContent): Outgoing {
  return { text: text || undefined, fileId: files[0]?.file?.id, replyId: reply?.id }
}

/** Puts unsent contents in front of what has been typed since. */
export function putBack(unsent: readonly ChatContent[], content: ChatContent): ChatContent {
  const all = [...unsent, content]
  return {
    text: all.map(({ text }) => text).filter(Boolean).join('\n'),
    files: attachable(all.flatMap(({ files }) => files)),
    reply: all.find(({ reply }) => reply)?.reply ?? null,
    unanswered: all.flatMap(({ unanswered }) => unanswered),
  }
}

/** Takes out a message that has arrived. What somebody has changed since stays as it is. */
export function takeOut(sent: SentMessage, content: ChatContent): ChatContent {
  const { text, fileId, replyId } = sent
  const rest = { ...content, unanswered: content.unanswered.filter(other => other !== sent) }
  const lines = `\n${content.text}\n`
  if ((text && !lines.includes(`\n${text}\n`)) || (fileId && !filesOf(content.files).some(({ id }) => id === fileId)))
    return rest
  return {
    ...rest,
    text: text ? lines.replace(`\n${text}\n`, () => '\n').slice(1, -1) : content.text,
    files: content.files.filter(({ file }) => !fileId || file?.id !== fileId),
    reply: content.reply?.id === replyId ? null : content.reply,
  }
}

/** Whether a message of the server is the one that was sent. */
export function isSent(sent: SentMessage, message: MessagingMessage): boolean {
  return message.userId === $i?.id && isLater(message, sent)
    && (sent.text ?? '') === (message.text ?? '').trim() && sent.fileId === message.file?.id && sent.replyId === message.reply?.id
}
