import type { NoteContent } from './noteContent'
import type { DriveFile } from '@/core/api/records/drive'
import { ref, shallowReactive } from 'vue'
import { purposeOf } from '@/core/DraftShelf'
import { LateSaver } from '@/core/LateSaver'
import { holdWork } from '@/core/unsaved'
import { i18n } from '@/locales/i18n'
import { drafts } from './drafts'

/** Files on their way into a draft. */
export interface Arrival {
  settled: Promise<unknown>
  /** Nobody waits for them any longer. */
  giveUp: () => void
}

const held = new Map<string, HeldDraft>()

/** An unfinished note while a form shows it, or while something of it is still on its way. No other form has it meanwhile, in no window. */
export class HeldDraft {
  readonly arrivals = shallowReactive(new Set<Arrival>())
  /** the note on its way to the server */
  sending: Promise<unknown> | undefined
  /** whether it outlasts the page */
  readonly isKept = ref(true)
  private isOpen = true
  private readonly forget = holdWork({ isUnsaved: () => this.arrivals.size > 0 || !this.isKept.value, name: () => i18n.ts.note })
  /** All drafts are one entry, too big to write with every key press. */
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
    this.isKept.value = drafts.write(this.key, this.content)
  }

  delete(): void {
    this.saver.cancel()
    drafts.delete(this.key)
  }

  addFiles(files: DriveFile[]): void {
    const present = this.content.files
    this.content.files = [...present, ...files.filter(({ id }) => !present.some(file => file.id === id))]
    this.save()
  }

  /** Files that are still on their way belong to it already. */
  expectFiles(files: Promise<DriveFile[]>): void {
    let giveUp = () => {}
    const givenUp = new Promise<void>(resolve => giveUp = resolve)
    const settled = Promise.race([givenUp, files])
    const arrival: Arrival = { settled, giveUp }
    this.arrivals.add(arrival)
    settled.then(arrived => arrived && this.addFiles(arrived))
      // Whoever fetches them has told already that it failed.
      .catch(() => {})
      .finally(() => {
        this.arrivals.delete(arrival)
        this.rest()
      })
  }

  follow(sending: Promise<unknown>): void {
    this.sending = sending
    sending.then(() => this.delete()).catch(() => {}).finally(() => {
      this.sending = undefined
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

/** What was left unfinished, if no other form has it. */
export async function takeDraft(purpose: string, content: NoteContent): Promise<HeldDraft | undefined> {
  const closed = HeldDraft.takeClosed(purpose)
  if (closed)
    return closed
  const taken = await drafts.take(purpose)
  if (!taken)
    return undefined
  const { key, content: stored, letGo } = taken
  const files = (stored.files ?? []).filter(Boolean)
  return new HeldDraft(key, { ...content, ...stored, text: stored.text ?? '', files }, letGo, !!stored.recipients)
}

export async function newDraft(purpose: string, content: NoteContent): Promise<HeldDraft> {
  const { key, letGo } = await drafts.begin(purpose)
  return new HeldDraft(key, content, letGo)
}
