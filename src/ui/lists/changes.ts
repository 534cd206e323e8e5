import { EventEmitter } from 'eventemitter3'
import { onScopeDispose } from 'vue'

/** What people make, change and delete on one page, while others that show it lie in the page cache. */
export type ListedKind = 'abuseReports' | 'announcements' | 'channels' | 'clips' | 'clipNotes' | 'driveFiles' | 'galleryPosts' | 'galleryLikes' | 'pages' | 'pageLikes' | 'people'

const changes = new EventEmitter<Record<ListedKind, () => void>>()

/** For whoever has changed something, once the server has accepted it. */
export const tellChange = (kind: ListedKind): void => void changes.emit(kind)

/** For pages and lists, while they are set up. */
export function onChange(kind: ListedKind, react: () => void): void {
  changes.on(kind, react)
  onScopeDispose(() => changes.off(kind, react))
}
