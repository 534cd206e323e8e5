import type { DriveFile } from '@/core/api/records/drive'
import { shallowReactive } from 'vue'

/** A file that goes along with what somebody writes: on its way into the drive, there, or not wanted any more. */
export interface Attachment {
  /** the same on its way and afterwards */
  readonly id: string
  readonly name: string
  /** none while it's on its way; null when it was refused */
  file?: DriveFile | null
  /** Gives the same once it isn't on its way any more: nothing, when it was taken away. */
  readonly arrival: Promise<DriveFile | null | undefined>
  readonly giveUp: () => void
}

export function attached(file: DriveFile): Attachment {
  return { id: file.id, name: file.name, file, arrival: Promise.resolve(file), giveUp: () => {} }
}

/** One on its way, which gives null when it's refused. */
export function uploading(name: string, upload: Promise<DriveFile | null>): Attachment {
  let giveUp = () => {}
  const givenUp = new Promise<undefined>(resolve => giveUp = () => resolve(undefined))
  const attachment: Attachment = shallowReactive({
    id: String(Math.random()),
    name,
    arrival: Promise.race([upload, givenUp]).then(file => attachment.file = file),
    giveUp,
  })
  return attachment
}

export const isComing = ({ file }: Attachment): boolean => file === undefined

/** What of them is there. */
export const filesOf = (attachments: readonly Attachment[]): DriveFile[] => attachments.flatMap(({ file }) => file ?? [])

/** Each file once, and none that was refused. */
export function attachable(attachments: readonly Attachment[]): Attachment[] {
  return attachments.filter(({ file }, index) => file !== null
    && (!file || attachments.findIndex(other => other.file?.id === file.id) === index))
}

/** Takes one away: nobody waits for it any longer. */
export function without(attachments: readonly Attachment[], unwanted: Attachment): Attachment[] {
  unwanted.giveUp()
  return attachments.filter(({ id }) => id !== unwanted.id)
}
