import type { DriveFile } from '@/core/api/records/drive'
import type { MessagingMessage } from '@/core/api/records/messaging'
import type { Attachment } from '@/drive/attachments'
import { attachable, filesOf } from '@/drive/attachments'

/** What stands in the composer. */
export interface ChatContent {
  text: string
  files: Attachment[]
  reply: MessagingMessage | null
}

/** A message that waits for its turn, and perhaps for its file. */
export interface Waiting {
  text: string
  attachment?: Attachment
  reply: MessagingMessage | null
}

/** One message on its way to the server. */
export interface Outgoing {
  text: string
  file: DriveFile | null
  reply: MessagingMessage | null
}

export const emptyContent = (): ChatContent => ({ text: '', files: [], reply: null })

/** A message carries one file: the first has the text and the reply, too. */
export function messagesFrom({ text, files, reply }: ChatContent): Waiting[] {
  const [attachment, ...others] = files
  return [{ text: text.trim(), attachment, reply }, ...others.map(attachment => ({ text: '', attachment, reply: null }))]
}

/** Puts unsent messages in front of what has been typed since. */
export function putBack(unsent: readonly Waiting[], { text, files, reply }: ChatContent): ChatContent {
  return {
    text: [...unsent.map(({ text }) => text), text].filter(Boolean).join('\n'),
    files: attachable([...unsent.flatMap(({ attachment }) => attachment ?? []), ...files]),
    reply: unsent.find(({ reply }) => reply)?.reply ?? reply,
  }
}

/** Takes out a message that has arrived after all. What somebody has changed since stays as it is. */
export function takeOut({ text, file, reply }: Outgoing, content: ChatContent): ChatContent {
  const rest = content.text.slice(text.length)
  if (!content.text.startsWith(text) || (text && rest && !rest.startsWith('\n')) || (file && !filesOf(content.files).some(({ id }) => id === file.id)))
    return content
  return {
    text: text ? rest.slice(1) : content.text,
    files: file ? content.files.filter(other => other.file?.id !== file.id) : content.files,
    reply: content.reply?.id === reply?.id ? null : content.reply,
  }
}

/** Whether a message of the server is the one that was sent. */
export function isSame(sent: Outgoing, { text, file, reply }: MessagingMessage): boolean {
  return sent.text === (text ?? '').trim() && sent.file?.id === file?.id && sent.reply?.id === reply?.id
}
