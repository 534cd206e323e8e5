import type { None } from './paging'

interface FromFile { params: { fileId: string }, result: void }

/** An export ends up as a file in the account's drive, and an import reads such a file. Neither waits until it's done. */
export interface TransferEndpoints {
  'i/export-notes': { params: None, result: void }
  'i/export-following': { params: { excludeMuting: boolean, excludeInactive: boolean }, result: void }
  'i/export-user-lists': { params: None, result: void }
  'i/export-mute': { params: None, result: void }
  'i/export-blocking': { params: None, result: void }
  'i/import-following': FromFile
  'i/import-user-lists': FromFile
  'i/import-muting': FromFile
  'i/import-blocking': FromFile
}
