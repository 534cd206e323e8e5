import type { PageSettings } from '@/core/api/records/page'
import { ref } from 'vue'
import { DraftShelf } from '@/core/DraftShelf'
import { LateSaver } from '@/core/LateSaver'

/** What somebody has changed of a Page and the server doesn't have yet. */
export interface PageDraft {
  settings: PageSettings
  /** of the saved Page that it began with; none for a new one */
  updatedAt: string | null
}

const drafts = new DraftShelf<PageDraft>('pageDrafts')

const purposeOfPage = (pageId: string) => `edit/${pageId}`

/** Drafts of one Page, of a new one, or of somebody's whose source is read. */
export function purposeOfEditor({ initPageId, initUser, initPageName = '' }: { initPageId?: string, initUser?: string, initPageName?: string }): string {
  return initPageId ? purposeOfPage(initPageId) : initUser ? `source/${initUser}/${encodeURIComponent(initPageName)}` : 'new'
}

/** For the Page's next editor. */
export const leavePageDraft = (pageId: string, draft: PageDraft): void => drafts.leave(purposeOfPage(pageId), draft)

/** The unsaved changes of one editor. Once it lets go of them, another may go on with them, in this window or the next. */
export class HeldPageDraft {
  /** whether it outlasts the page */
  readonly isKept = ref(true)
  private key: string | undefined
  private release: (() => void) | undefined
  private readonly saver = new LateSaver(() => this.save())

  /** `changes` gives nothing while the server has everything. */
  constructor(private readonly purpose: string, private readonly changes: () => PageDraft | undefined) {}

  /** Gives what was left unfinished. */
  async open(): Promise<PageDraft | undefined> {
    const { key, content, letGo } = await drafts.take(this.purpose) ?? await drafts.begin(this.purpose)
    this.key = key
    this.release = letGo
    return content
  }

  scheduleSave(): void {
    this.saver.schedule()
  }

  save(): void {
    this.saver.cancel()
    const changes = this.changes()
    if (changes && this.key)
      this.isKept.value = drafts.write(this.key, changes)
    else
      this.delete()
  }

  delete(): void {
    this.saver.cancel()
    this.isKept.value = true
    if (this.key)
      drafts.delete(this.key)
  }

  letGo(): void {
    this.saver.flush()
    this.release?.()
    this.release = undefined
  }

  /** Tells whether it's still as it was left. */
  async takeBack(): Promise<boolean> {
    if (!this.key)
      return false
    this.release ??= await drafts.claim(this.key)
    return !!this.release && JSON.stringify(drafts.read(this.key)) === JSON.stringify(this.changes())
  }

  stop(): void {
    this.saver.stop()
  }
}
