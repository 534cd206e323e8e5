import type { DriveFile, DriveFolder } from '../records/drive'
import type { Paging } from './paging'

/** A folder's id; null or absent: the root. */
interface InFolder {
  folderId?: string | null
}

/** Files themselves go up as a form: see `drive/files/create` in the uploader. */
export interface DriveEndpoints {
  'drive/files': { params: Paging & InFolder & { type?: string | null }, result: DriveFile[] }
  /** from all folders, newest first */
  'drive/stream': { params: Paging & { type?: string }, result: DriveFile[] }
  'drive/files/show': { params: { fileId: string }, result: DriveFile }
  'drive/files/update': {
    params: InFolder & { fileId: string, name?: string, isSensitive?: boolean, comment?: string | null }
    result: DriveFile
  }
  'drive/files/delete': { params: { fileId: string }, result: void }
  /** The file comes later, as the events `fileCreated` and `urlUploadFinished`. */
  'drive/files/upload-from-url': {
    params: InFolder & { url: string, marker?: string | null, name?: string, comment?: string | null }
    result: void
  }
  /** suggests a text alternative for a picture */
  'drive/files/caption-image': { params: { url: string }, result: string }
  'drive/folders': { params: Paging & InFolder, result: DriveFolder[] }
  'drive/folders/show': { params: { folderId: string }, result: DriveFolder }
  'drive/folders/create': { params: { name?: string, parentId?: string | null }, result: DriveFolder }
  'drive/folders/update': { params: { folderId: string, name?: string, parentId?: string | null }, result: DriveFolder }
  'drive/folders/delete': { params: { folderId: string }, result: void }
}
