import { EventEmitter } from 'eventemitter3'
import { onScopeDispose } from 'vue'
import { onReturn } from '@/core/router/onReturn'

/** What people make, change and delete on one page, while others that show it lie in the page cache. */
type Kind = 'abuseReports' | 'announcements' | 'channels' | 'clips' | 'clipNotes' | 'driveFiles' | 'galleryPosts' | 'galleryLikes' | 'pages' | 'pageLikes' | 'people'

const changes = new EventEmitter<Record<Kind, (isNew: boolean) => void>>()

/** For whoever has changed something, once the server has accepted it. */
export function tellChange(kind: Kind, { isNew = false } = {}): void {
  changes.emit(kind, isNew)
}

/** For pages and lists, while they are set up. */
export function onChange(kind: Kind, react: (isNew: boolean) => void): void {
  changes.on(kind, react)
  onScopeDispose(() => changes.off(kind, react))
}

interface List {
  reload: () => unknown
  refresh: () => unknown
  catchUp: () => Promise<void>
}

/** Keeps a paged list true. Something new begins it anew; all else leaves the reader where they are. */
export function followChanges(kind: Kind, paging: () => List | null | undefined): void {
  onChange(kind, isNew => void (isNew ? paging()?.reload() : paging()?.refresh()))
}

/** For a list that hears of nothing by itself: whoever comes back to it finds what is new at its top, and nothing that has gone. */
export function catchUpOnReturn(paging: () => List | null | undefined): void {
  onReturn(async () => {
    await paging()?.catchUp()
    paging()?.refresh()
  })
}
