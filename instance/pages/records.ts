/*
 * Declares how pages and their likes are stored, and finds a page for those endpoints that change
 * it.
 */
import type { Database } from '../database'
import type { Person } from '../users/records'
import type { PageDocument, PageSettings } from '@/core/api/records/page'
import { fail } from '../errors'
import { Table } from '../table'

export interface StoredPage extends PageSettings, Pick<PageDocument, 'id' | 'userId' | 'createdAt' | 'updatedAt'> {}

export function tables() {
  return {
    pages: new Table<StoredPage>(),
    pageLikes: new Table<{ id: string, userId: string, pageId: string }>(),
  }
}

/**
 * Somebody else's page is refused like a missing one, even if it's public and could be read.
 */
export function ownPage(db: Database, me: Person, pageId: string): StoredPage {
  const page = db.pages.get(pageId)
  return page?.userId === me.id ? page : fail('NO_SUCH_PAGE')
}
