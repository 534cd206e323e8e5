import type { PagedList } from './pagination'
import { EventEmitter } from 'eventemitter3'
import { onScopeDispose } from 'vue'
import { onReturn } from '@/core/router/onReturn'

/** What people make, change and delete on one page, while others that show it lie in the page cache. */
type Kind = 'abuseReports' | 'announcements' | 'channels' | 'clips' | 'clipNotes' | 'driveFiles' | 'galleryPosts' | 'galleryLikes' | 'pages' | 'pageLikes' | 'people'

const changes = new EventEmitter<Record<Kind, () => void>>()

/** For whoever has changed something, once the server has accepted it. */
export const tellChange = (kind: Kind): void => void changes.emit(kind)

/** For pages and lists, while they are set up. */
export function onChange(kind: Kind, react: () => void): void {
  changes.on(kind, react)
  onScopeDispose(() => changes.off(kind, react))
}

/** Keeps a list true that hears of nothing by itself: for whoever comes back to it, and when something of these kinds has changed. */
export function followChanges(list: () => Pick<PagedList, 'update'> | null | undefined, ...kinds: Kind[]): void {
  const update = () => void list()?.update()
  onReturn(update)
  kinds.forEach(kind => onChange(kind, update))
}
