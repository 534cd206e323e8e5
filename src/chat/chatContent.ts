import type { DriveFile } from '@/core/api/records/drive'
import type { MessagingMessage } from '@/core/api/records/messaging'

/** What stands in the composer. */
export interface ChatContent {
  text: string
  files: DriveFile[]
  reply: MessagingMessage | null
}

/** One message on its way to the server. */
export interface Outgoing {
  text: string
  file: DriveFile | null
  reply: MessagingMessage | null
}

export const emptyContent = (): ChatContent => ({ text: '', files: [], reply: null })

export function isEmpty({ text, files, reply }: ChatContent): boolean {
  return !text && !files.length && !reply
}

/** A message carries one file: the first has the text and the reply, too. */
export function messagesFrom({ text, files: [first, ...others], reply }: ChatContent): Outgoing[] {
  return [{ text: text.trim(), file: first ?? null, reply }, ...others.map(file => ({ text: '', file, reply: null }))]
}

/** Puts unsent messages in front of what has been typed since. */
export function putBack(unsent: readonly Outgoing[], { text, files, reply }: ChatContent): ChatContent {
  const returned = unsent.flatMap(({ file }) => file ?? [])
  return {
    text: [...unsent.map(({ text }) => text), text].filter(Boolean).join('\n'),
    files: [...returned, ...files.filter(({ id }) => !returned.some(file => file.id === id))],
    reply: unsent.find(({ reply }) => reply)?.reply ?? reply,
  }
}

/** Takes out a message that has arrived after all. What somebody has changed since stays as it is. */
export function takeOut({ text, file, reply }: Outgoing, content: ChatContent): ChatContent {
  const rest = content.text.slice(text.length)
  if (!content.text.startsWith(text) || (text && rest && !rest.startsWith('\n')) || (file && !content.files.some(({ id }) => id === file.id)))
    return content
  return {
    text: text ? rest.slice(1) : content.text,
    files: content.files.filter(({ id }) => id !== file?.id),
    reply: content.reply?.id === reply?.id ? null : content.reply,
  }
}

/** Whether a message of the server is the one that was sent. */
export function isSame(sent: Outgoing, { text, file, reply }: MessagingMessage): boolean {
  return sent.text === (text ?? '').trim() && sent.file?.id === file?.id && sent.reply?.id === reply?.id
}
