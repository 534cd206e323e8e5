import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { Table } from '../table'

export interface StoredFile extends Omit<DriveFile, 'user'> {
  userId: string
  /** null for the sample pictures, which are files of the project */
  content: Uint8Array | null
}

export interface StoredFolder extends Omit<DriveFolder, 'parent'> {
  userId: string
}

export function tables() {
  return {
    files: new Table<StoredFile>(),
    folders: new Table<StoredFolder>(),
  }
}
