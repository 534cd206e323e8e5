import type { DriveFile } from '@/core/api/records/drive'

/** A menu of all the places that a file can come from. */
export async function pickFile(anchor: EventTarget | null, label?: string): Promise<DriveFile> {
  const { pickFileFromSources } = await import('./pickFileFromSources')
  return pickFileFromSources(anchor, label, false)
}

/** `onUpload` hears of files that have been chosen and are still on their way into the drive. */
export async function pickFiles(anchor: EventTarget | null, label?: string, onUpload?: (upload: Promise<unknown>) => void): Promise<DriveFile[]> {
  const { pickFileFromSources } = await import('./pickFileFromSources')
  return pickFileFromSources(anchor, label, true, onUpload)
}
