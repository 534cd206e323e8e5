import type { Attachment } from './attachments'
import type { DriveFile } from '@/core/api/records/drive'

/** A menu of all the places that a file can come from. Gives nothing when none is chosen, or has got into the drive. */
export async function pickFile(anchor: EventTarget | null, label?: string): Promise<DriveFile | undefined> {
  return (await whenThere(pick(anchor, label))).at(0)
}

export function pickFiles(anchor: EventTarget | null, label?: string): Promise<DriveFile[]> {
  return whenThere(pick(anchor, label, true))
}

/** At once: what has been chosen may still be on its way into the drive. */
export function pickAttachments(anchor: EventTarget | null, label: string): Promise<Attachment[]> {
  return pick(anchor, label, true)
}

async function pick(anchor: EventTarget | null, label?: string, multiple?: boolean): Promise<Attachment[]> {
  const { pickFileFromSources } = await import('./pickFileFromSources')
  return pickFileFromSources(anchor, label, multiple)
}

async function whenThere(chosen: Promise<Attachment[]>): Promise<DriveFile[]> {
  const files = await Promise.all((await chosen).map(({ arrival }) => arrival))
  return files.flatMap(file => file ?? [])
}
