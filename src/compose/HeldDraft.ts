import type { NoteContent } from './noteContent'
import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import type { Attachment } from '@/drive/attachments'
import { ref } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { serverNow } from '@/core/api/serverTime'
import { purposeOf } from '@/core/DraftShelf'
import { inTime } from '@/core/inTime'
import { LateSaver } from '@/core/LateSaver'
import { holdWork } from '@/core/unsaved'
import { attachable, attached, filesOf, isComing } from '@/drive/attachments'
import { i18n } from '@/locales/i18n'
import { drafts, isEmpty } from './drafts'
import { isSame } from './noteBody'
import { credentialOf, rewrittenByPlugins, sendNote } from './sendNote'

/** The files that went along with a note, or nothing when it didn't get to the server. */
export type Sent = readonly Attachment[] | undefined

const held = new Map<string, HeldDraft>()

/** An unfinished note while a form shows it, or while something of it is still on its way. No other form has it meanwhile, in no window. */
export class HeldDraft {
  /** the note on its way to the server */
  sending: Promise<Sent> | undefined
  /** whether it outlasts the page */
  readonly isKept = ref(true)
  private isOpen = true
  private readonly forget = holdWork({ isUnsaved: () => this.content.files.some(isComing), name: () => i18n.ts.note })
  private readonly saver = new LateSaver(() => this.save())

  constructor(
    readonly key: string,
    /** that of its latest form */
    public content: NoteContent,
    private readonly letGo: () => void,
    /** whether it was left unfinished earlier, recipients included */
    public isResumed = false,
    /** when it was first sent without an answer, by the server's time */
    private sentAt?: number,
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
    this.isKept.value = drafts.write(this.key, { ...this.content, files: filesOf(this.content.files), sentAt: this.sentAt })
  }

  delete(): void {
    this.saver.cancel()
    this.isKept.value = true
    this.sentAt = undefined
    drafts.delete(this.key)
  }

  /** Files that are still on their way belong to it already. */
  attach(attachments: Attachment[]): void {
    this.changeFiles(attachments)
    for (const { arrival } of attachments.filter(isComing)) {
      arrival.then(() => {
        this.changeFiles()
        this.rest()
      })
    }
  }

  private changeFiles(added: Attachment[] = []): void {
    this.content.files = attachable([...this.content.files, ...added])
    this.save()
  }

  /** Waits for the files on their way; tells whether none was refused. */
  async filesArrived(): Promise<boolean> {
    const coming = this.content.files.filter(isComing)
    const ends = await Promise.all(coming.map(({ arrival }) => arrival))
    // Meanwhile there may be more.
    return !coming.length || (!ends.includes(null) && this.filesArrived())
  }

  follow(sending: Promise<Sent>): void {
    this.sending = sending
    sending.catch(() => undefined).then((sent) => {
      this.sending = undefined
      if (sent)
        this.delete()
      else
        this.save()
      this.rest()
    })
  }

  /** Posts the note, unless it got there when it was sent before. Gives what was sent. */
  async post(written: NoteDraftBody, credential?: string): Promise<NoteDraftBody> {
    const body = await rewrittenByPlugins(written)
    if (await this.isPosted(body))
      return body
    const { sentAt } = this
    this.sentAt ??= serverNow()
    this.save()
    try {
      await sendNote(body, credential)
      return body
    }
    catch (error) {
      // Without an answer, as when the page goes, it may have got there all the same.
      if (isAPIError(error))
        this.sentAt = sentAt
      throw error
    }
  }

  /** Whether it has got to the server, though nobody was there any more to hear of it. */
  async isPosted(body: NoteDraftBody): Promise<boolean> {
    const { account } = this.content
    const { sentAt } = this
    if (!sentAt)
      return false
    const notes = await apiRequest('users/notes', { userId: (account ?? $i!).id, limit: 10 }, await credentialOf(account))
    return notes.some(note => Date.parse(note.createdAt) > sentAt - 10_000 && isSame(body, note))
  }

  /** Lets go of it once nothing of it is in this window any more. */
  private rest(): void {
    if (this.isOpen || this.content.files.some(isComing) || this.sending || !held.delete(this.key))
      return
    this.saver.stop()
    this.forget()
    drafts.tidy(this.key)
    this.letGo()
  }
}

/** What was left unfinished, if no other form has it. */
export async function takeDraft(purpose: string, content: NoteContent, bodyOf: (content: NoteContent) => NoteDraftBody): Promise<HeldDraft | undefined> {
  const closed = HeldDraft.takeClosed(purpose)
  if (closed)
    return closed
  const taken = await drafts.take(purpose)
  if (!taken)
    return undefined
  const { key, content: { sentAt, ...stored }, letGo } = taken
  const draft = new HeldDraft(key, {
    ...content,
    ...stored,
    text: stored.text ?? '',
    files: (stored.files ?? []).filter(Boolean).map(attached),
    // Nobody remembers the next day whom they chose for nothing.
    account: isEmpty(stored) ? null : stored.account ?? null,
  }, letGo, !!stored.recipients, sentAt)
  // Whoever wants to write doesn't wait for a slow server: it's asked again before the note is sent once more.
  if (!await inTime(draft.isPosted(bodyOf(draft.content)), 5000).catch(() => false))
    return draft
  draft.delete()
  draft.close()
  return takeDraft(purpose, content, bodyOf)
}

export async function newDraft(purpose: string, content: NoteContent): Promise<HeldDraft> {
  const { key, letGo } = await drafts.begin(purpose)
  return new HeldDraft(key, content, letGo)
}
