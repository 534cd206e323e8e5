import type { DriveFile } from '@/core/api/records/drive'
import type { MessagingMessage } from '@/core/api/records/messaging'

/** A file on its way into the drive. */
export interface Upload {
  id: string
  name: string
  /** its line was taken away; it still arrives */
  isHidden: boolean
  /** empty when it was refused */
  arrived: Promise<DriveFile[]>
}

/** What stands in the composer. */
export interface ChatContent {
  text: string
  files: DriveFile[]
  uploads: Upload[]
  reply: MessagingMessage | null
}

/** One message on its way to the server. */
export interface Outgoing {
  text: string
  file: DriveFile | null
  /** until the file is there */
  upload?: Upload
  reply: MessagingMessage | null
}

export const emptyContent = (): ChatContent => ({ text: '', files: [], uploads: [], reply: null })

export function isEmpty({ text, files, uploads, reply }: ChatContent): boolean {
  return !text && !files.length && !uploads.length && !reply
}

/** A message carries one file: the first has the text and the reply, too. */
export function messagesFrom({ text, files, uploads, reply }: ChatContent): Outgoing[] {
  const [first = { file: null }, ...others] = [...files.map(file => ({ file })), ...uploads.map(upload => ({ file: null, upload }))]
  return [{ text: text.trim(), ...first, reply }, ...others.map(carried => ({ text: '', ...carried, reply: null }))]
}

/** Puts unsent messages in front of what has been typed since. */
export function putBack(unsent: readonly Outgoing[], { text, files, uploads, reply }: ChatContent): ChatContent {
  const returned = unsent.flatMap(({ file }) => file ?? [])
  return {
    text: [...unsent.map(({ text }) => text), text].filter(Boolean).join('\n'),
    files: [...returned, ...files.filter(({ id }) => !returned.some(file => file.id === id))],
    uploads: [...unsent.flatMap(({ upload }) => upload ?? []), ...uploads],
    reply: unsent.find(({ reply }) => reply)?.reply ?? reply,
  }
}

/** Takes out a message that has arrived after all. What somebody has changed since stays as it is. */
export function takeOut({ text, file, reply }: Outgoing, content: ChatContent): ChatContent {
  const rest = content.text.slice(text.length)
  if (!content.text.startsWith(text) || (text && rest && !rest.startsWith('\n')) || (file && !content.files.some(({ id }) => id === file.id)))
    return content
  return {
    ...content,
    text: text ? rest.slice(1) : content.text,
    files: content.files.filter(({ id }) => id !== file?.id),
    reply: content.reply?.id === reply?.id ? null : content.reply,
  }
}

/** Whether a message of the server is the one that was sent. */
export function isSame(sent: Outgoing, { text, file, reply }: MessagingMessage): boolean {
  return sent.text === (text ?? '').trim() && sent.file?.id === file?.id && sent.reply?.id === reply?.id
}
