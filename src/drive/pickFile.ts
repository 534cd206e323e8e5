import type { Ref } from 'vue'
import type { Attachment } from './attachments'
import type { DriveFile } from '@/core/api/records/drive'
import { isComing } from './attachments'

/** A menu of all the places that a file can come from. Gives nothing when none is chosen, or has got into the drive. */
export async function pickFile(anchor: EventTarget | null, label?: string): Promise<DriveFile | undefined> {
  return (await whenThere(await pick(anchor, label))).at(0)
}

export async function pickFiles(anchor: EventTarget | null, label?: string): Promise<DriveFile[]> {
  return whenThere(await pick(anchor, label, true))
}

/** At once: what has been chosen may still be on its way into the drive. */
export function pickAttachments(anchor: EventTarget | null, label: string): Promise<Attachment[]> {
  return pick(anchor, label, true)
}

/** For a form, which isn't complete as long as one of its files is on its way: `coming` has them meanwhile. */
export async function pickFilesFor(coming: Ref<readonly Attachment[]>, anchor: EventTarget | null, isSingle = false): Promise<DriveFile[]> {
  const chosen = await pick(anchor, undefined, !isSingle)
  coming.value = [...coming.value, ...chosen.filter(isComing)]
  const files = await whenThere(chosen)
  coming.value = coming.value.filter(file => !chosen.includes(file))
  return files
}

async function pick(anchor: EventTarget | null, label?: string, multiple?: boolean): Promise<Attachment[]> {
  const { pickFileFromSources } = await import('./pickFileFromSources')
  return pickFileFromSources(anchor, label, multiple)
}

async function whenThere(chosen: readonly Attachment[]): Promise<DriveFile[]> {
  const files = await Promise.all(chosen.map(({ arrival }) => arrival))
  return files.flatMap(file => file ?? [])
}
