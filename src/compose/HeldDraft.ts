import type { StoredContent } from './drafts'
import type { NoteContent } from './noteContent'
import type { DriveFile } from '@/core/api/records/drive'
import { ref, shallowReactive } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { serverNow } from '@/core/api/serverTime'
import { purposeOf } from '@/core/DraftShelf'
import { LateSaver } from '@/core/LateSaver'
import { holdWork } from '@/core/unsaved'
import { i18n } from '@/locales/i18n'
import { drafts } from './drafts'

/** A file on its way into a draft. */
export interface Arrival {
  /** Tells whether it's there, or isn't wanted any more. */
  settled: Promise<boolean>
  /** Nobody waits for it any longer. */
  giveUp: () => void
}

const held = new Map<string, HeldDraft>()

/** An unfinished note while a form shows it, or while something of it is still on its way. No other form has it meanwhile, in no window. */
export class HeldDraft {
  readonly arrivals = shallowReactive(new Set<Arrival>())
  /** the note on its way to the server, which tells whether it has got there */
  sending: Promise<boolean> | undefined
  private sentAt: number | undefined
  /** whether it outlasts the page */
  readonly isKept = ref(true)
  private isOpen = true
  private readonly forget = holdWork({ isUnsaved: () => this.arrivals.size > 0, name: () => i18n.ts.note })
  private readonly saver = new LateSaver(() => this.save())

  constructor(
    readonly key: string,
    /** that of its latest form */
    private content: NoteContent,
    private readonly letGo: () => void,
    /** whether it was left unfinished earlier, recipients included */
    public isResumed = false,
  ) {
    held.set(key, this)
  }

  /** A closed draft of this window that a form may go on with. */
  static takeClosed(purpose: string): HeldDraft | undefined {
    const draft = [...held.values()].find(({ key, isOpen }) => !isOpen && purposeOf(key) === purpose)
    if (draft)
      draft.isOpen = draft.isResumed = true
    return draft
  }

  /** Shows it in a form, which goes on with the form's content. */
  fill(content: NoteContent): void {
    this.content = Object.assign(content, this.content)
  }

  close(): void {
    this.saver.flush()
    this.isOpen = false
    this.rest()
  }

  scheduleSave(): void {
    this.saver.schedule()
  }

  save(): void {
    this.saver.cancel()
    this.isKept.value = drafts.write(this.key, { ...this.content, sentAt: this.sentAt })
  }

  delete(): void {
    this.saver.cancel()
    this.isKept.value = true
    drafts.delete(this.key)
  }

  addFiles(files: DriveFile[]): void {
    const present = this.content.files
    this.content.files = [...present, ...files.filter(({ id }) => !present.some(file => file.id === id))]
    this.save()
  }

  /** A file that is still on its way belongs to it already. */
  expectFile(file: Promise<DriveFile[]>): void {
    let giveUp = () => {}
    const givenUp = new Promise<void>(resolve => giveUp = resolve)
    const settled = Promise.race([givenUp, file]).then((arrived) => {
      if (arrived)
        this.addFiles(arrived)
      return !arrived || arrived.length > 0
    })
    const arrival: Arrival = { settled, giveUp }
    this.arrivals.add(arrival)
    settled.finally(() => {
      this.arrivals.delete(arrival)
      this.rest()
    })
  }

  follow(sending: Promise<boolean>): void {
    this.sending = sending
    this.sentAt = serverNow()
    this.save()
    // Without an answer, as when the page goes, it may have got there all the same.
    sending.catch(error => isAPIError(error) ? false : undefined).then((isSent) => {
      this.sending = undefined
      if (isSent !== undefined)
        this.sentAt = undefined
      if (isSent)
        this.delete()
      else
        this.save()
      this.rest()
    })
  }

  /** Lets go of it once nothing of it is in this window any more. */
  private rest(): void {
    if (this.isOpen || this.arrivals.size || this.sending || !held.delete(this.key))
      return
    this.saver.stop()
    this.forget()
    drafts.tidy(this.key)
    this.letGo()
  }
}

/** Whether a note got to the server, though nobody was there any more to hear of it. */
async function isPosted({ text, files, account }: StoredContent, sentAt: number): Promise<boolean> {
  const typed = text.trim()
  const notes = await apiRequest('users/notes', { userId: (account ?? $i!).id, limit: 10 }).catch(() => [])
  return notes.some(note => Date.parse(note.createdAt) > sentAt - 10_000 && (note.files ?? []).length === files.length
    // The form may have added hashtags.
    && ((note.text ?? '') === typed || note.text?.startsWith(`${typed} #`)))
}

/** What was left unfinished, if no other form has it. */
export async function takeDraft(purpose: string, content: NoteContent): Promise<HeldDraft | undefined> {
  const closed = HeldDraft.takeClosed(purpose)
  if (closed)
    return closed
  const taken = await drafts.take(purpose)
  if (!taken)
    return undefined
  const { key, content: { sentAt, ...stored }, letGo } = taken
  if (sentAt && await isPosted(stored, sentAt)) {
    drafts.delete(key)
    letGo()
    return takeDraft(purpose, content)
  }
  const files = (stored.files ?? []).filter(Boolean)
  return new HeldDraft(key, { ...content, ...stored, text: stored.text ?? '', files }, letGo, !!stored.recipients)
}

export async function newDraft(purpose: string, content: NoteContent): Promise<HeldDraft> {
  const { key, letGo } = await drafts.begin(purpose)
  return new HeldDraft(key, content, letGo)
}
