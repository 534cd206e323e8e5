import type { TakenDraft } from './DraftShelf'
import { onScopeDispose, ref, watch } from 'vue'

/** Where drafts lie: on the device (`DraftShelf`), or with the tab (`TabShelf`). */
export interface Shelf<Content> {
  open: (purpose: string) => Promise<TakenDraft<Content>>
  /** Tells whether it will outlast the page. */
  write: (key: string, content: Content) => boolean
  delete: (key: string) => void
}

/** The unsaved changes of one editor. Once it lets go of them, another may go on with them, in this window or the next. */
export class OpenDraft<Content extends object> {
  /** whether it outlasts the page */
  readonly isKept = ref(true)
  protected key: string | undefined
  protected release: (() => void) | undefined
  private isOver = false
  private timer: ReturnType<typeof setTimeout> | undefined

  /** `changes` gives nothing while everything is saved. */
  constructor(private readonly shelf: Shelf<Content>, readonly purpose: string, protected readonly changes: () => Content | undefined) {
    document.addEventListener('visibilitychange', this.saveScheduled)
    window.addEventListener('pagehide', this.saveScheduled)
  }

  /** Gives what was left unfinished. */
  async open(): Promise<Content | undefined> {
    return this.hold(await this.shelf.open(this.purpose))
  }

  /** Goes on with a draft that has been taken from the shelf. */
  hold({ key, content, letGo }: TakenDraft<Content>): Content | undefined {
    this.key = key
    this.release = letGo
    if (this.isOver)
      this.letGo()
    return content
  }

  /** Saves a second after a change, and at once when the page is put aside: storing isn't worth it for every key press. */
  scheduleSave(): void {
    this.timer ??= setTimeout(this.saveScheduled, 1000)
  }

  private saveScheduled = (): void => {
    if (this.timer !== undefined)
      this.save()
  }

  /** Tells whether the changes, if there are any, will be there again after a reload. */
  save(): boolean {
    const changes = this.changes()
    if (!changes) {
      this.delete()
      return true
    }
    this.unschedule()
    this.isKept.value = !!this.key && this.shelf.write(this.key, changes)
    return this.isKept.value
  }

  delete(): void {
    this.unschedule()
    this.isKept.value = true
    if (this.key)
      this.shelf.delete(this.key)
  }

  private unschedule(): void {
    clearTimeout(this.timer)
    this.timer = undefined
  }

  letGo(): void {
    this.saveScheduled()
    this.release?.()
    this.release = undefined
  }

  stop(): void {
    this.isOver = true
    this.saveScheduled()
    document.removeEventListener('visibilitychange', this.saveScheduled)
    window.removeEventListener('pagehide', this.saveScheduled)
  }
}

/** The draft of a component, which keeps what isn't saved for when the component goes, or the page does. */
export function useDraft<Content extends object>(...[shelf, purpose, changes]: ConstructorParameters<typeof OpenDraft<Content>>): OpenDraft<Content> {
  const draft = new OpenDraft(shelf, purpose, changes)
  watch(() => JSON.stringify(changes()), () => draft.scheduleSave())
  onScopeDispose(() => {
    // Also when the last change has just been made, such as by saving.
    draft.scheduleSave()
    draft.letGo()
    draft.stop()
  })
  return draft
}
