import type { EditorAddress } from './useEditedPage'
import type { PageSettings } from '@/core/api/records/page'
import { DraftShelf } from '@/core/drafts/DraftShelf'
import { OpenDraft } from '@/core/drafts/OpenDraft'

/** What somebody has changed of a Page and the server doesn't have yet. */
export interface PageDraft {
  settings: PageSettings
  /** of the saved Page that it began with; none for a new one */
  updatedAt: string | null
}

const drafts = new DraftShelf<PageDraft>('pageDrafts')

const purposeOfPage = (pageId: string) => `edit/${pageId}`

/** Drafts of one Page, of a new one, or of somebody's whose source is read. */
function purposeOfEditor({ initPageId, initUser, initPageName = '' }: EditorAddress) {
  return initPageId ? purposeOfPage(initPageId) : initUser ? `source/${initUser}/${encodeURIComponent(initPageName)}` : 'new'
}

export class OpenPageDraft extends OpenDraft<PageDraft> {
  constructor(address: EditorAddress, changes: () => PageDraft | undefined) {
    super(drafts, purposeOfEditor(address), changes)
  }

  /** Tells whether it's still as it was left. */
  async takeBack(): Promise<boolean> {
    if (!this.key)
      return false
    this.release ??= await drafts.claim(this.key)
    return !!this.release && JSON.stringify(drafts.read(this.key)) === JSON.stringify(this.changes())
  }
}

/** For the Page's next editor. */
export const leavePageDraft = (pageId: string, draft: PageDraft): void => drafts.leave(purposeOfPage(pageId), draft)
