import type { Attachment } from './attachments'
import type { DriveFile } from '@/core/api/records/drive'
import { isComing } from './attachments'

/** A menu of all the places that a file can come from. Gives at once what has been chosen, which may still be on its way into the drive. */
export async function pickAttachments(anchor: EventTarget | null, label?: string, multiple = true): Promise<Attachment[]> {
  const { pickFileFromSources } = await import('./pickFileFromSources')
  return pickFileFromSources(anchor, label, multiple)
}

/** Gives nothing when none is chosen, or has got into the drive. */
export async function pickFile(anchor: EventTarget | null, label?: string): Promise<DriveFile | undefined> {
  return (await whenThere(await pickAttachments(anchor, label, false))).at(0)
}

export async function pickFiles(anchor: EventTarget | null, label?: string): Promise<DriveFile[]> {
  return whenThere(await pickAttachments(anchor, label))
}

/** For a form, which isn't complete as long as one of its files is on its way: `coming` has them meanwhile. */
export async function pickFilesFor(coming: Set<Attachment>, anchor: EventTarget | null, multiple = true): Promise<DriveFile[]> {
  const chosen = await pickAttachments(anchor, undefined, multiple)
  chosen.filter(isComing).forEach(file => coming.add(file))
  const files = await whenThere(chosen)
  chosen.forEach(file => coming.delete(file))
  return files
}

async function whenThere(chosen: readonly Attachment[]): Promise<DriveFile[]> {
  const files = await Promise.all(chosen.map(({ arrival }) => arrival))
  return files.flatMap(file => file ?? [])
}
