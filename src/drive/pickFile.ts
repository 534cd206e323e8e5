import type { DriveFile } from '@/core/api/records/drive'

/** A menu of all the places that a file can come from. Gives nothing when none is chosen. */
export async function pickFile(anchor: EventTarget | null, label?: string): Promise<DriveFile | undefined> {
  const { pickFileFromSources } = await import('./pickFileFromSources')
  return (await pickFileFromSources(anchor, { label })).at(0)
}

/** `onUpload` hears of each file that has been chosen and is still on its way into the drive: one that is refused gives an empty list. */
export async function pickFiles(anchor: EventTarget | null, label?: string, onUpload?: (upload: Promise<DriveFile[]>) => void): Promise<DriveFile[]> {
  const { pickFileFromSources } = await import('./pickFileFromSources')
  return pickFileFromSources(anchor, { label, multiple: true, onUpload })
}
