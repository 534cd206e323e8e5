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

type List = () => Pick<PagedList, 'update'> | null | undefined

/** Keeps a list true while it lies in the page cache. */
export const followChanges = (kind: Kind, list: List): void => onChange(kind, () => void list()?.update())

/** For a list that hears of nothing by itself. */
export const updateOnReturn = (list: List): void => onReturn(() => void list()?.update())
