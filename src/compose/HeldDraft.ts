import type { NoteContent } from './noteContent'
import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import type { DriveFile } from '@/core/api/records/drive'
import type { TakenDraft } from '@/core/DraftShelf'
import type { Sending } from '@/core/Unanswered'
import type { Attachment } from '@/drive/attachments'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { serverNow } from '@/core/api/serverTime'
import { DraftShelf, purposeOf } from '@/core/DraftShelf'
import { inTime } from '@/core/inTime'
import { OpenDraft } from '@/core/OpenDraft'
import { findSent, Unanswered } from '@/core/Unanswered'
import { holdWork } from '@/core/unsaved'
import { attachable, attached, filesOf, isComing } from '@/drive/attachments'
import { i18n } from '@/locales/i18n'
import { filesForAccount } from './filesForAccount'
import { rememberHashtags } from './hashtagHistory'
import { isSame } from './noteBody'
import { credentialOf, rewrittenByPlugins, sendNote } from './sendNote'

/** A note on its way. */
interface SentNote extends Sending {
  /** as its form asked for it */
  request: string
  /** as it went out: plugins rewrite it, and another account gets copies of its files */
  body: NoteDraftBody
}

/** Older ones have no recipients, no quote and no account. */
type StoredNote = Partial<Omit<NoteContent, 'files'>> & { files?: DriveFile[], unanswered?: readonly SentNote[] }

export type BodyOf = (content: NoteContent) => NoteDraftBody

/** The notes that the account has begun to write. */
const drafts = new DraftShelf<StoredNote>('drafts')
const held = new Set<HeldDraft>()
/** the newest note that is known to come from here */
let newestId = ''

/** What people would miss, if there is anything. */
export function writtenIn({ text, cw, files, poll, quoteId }: NoteContent): string {
  const fileIds = filesOf(files).map(({ id }) => id)
  return text.trim() || cw || fileIds.length || poll || quoteId ? JSON.stringify([text, cw, fileIds, poll, quoteId]) : ''
}

/** An unfinished note while a form shows it, or while something of it is still on its way. No other form has it meanwhile, in no window. */
export class HeldDraft {
  /** while the note is on its way; tells whether it has got there */
  sending: Promise<boolean> | undefined
  /** whether it was left unfinished earlier, recipients included */
  isResumed: boolean
  private isOpen = true
  private readonly purpose: string
  private readonly unanswered: Unanswered<SentNote>
  private readonly draft: OpenDraft<StoredNote>
  private readonly forget = holdWork({ isUnsaved: () => this.content.files.some(isComing), name: () => i18n.ts.note })

  constructor(
    taken: TakenDraft<StoredNote>,
    /** that of its latest form */
    public content: NoteContent,
    private readonly bodyOf: BodyOf,
    /** what was written in it by nobody: that alone is no draft */
    private given = '',
  ) {
    this.purpose = purposeOf(taken.key)
    this.isResumed = !!taken.content?.recipients
    this.unanswered = new Unanswered(taken.content?.unanswered)
    this.draft = new OpenDraft(drafts, this.purpose, () => this.unfinished())
    this.draft.hold(taken)
    held.add(this)
  }

  /** A closed draft of this window that a form may go on with. */
  static takeClosed(purpose: string): HeldDraft | undefined {
    const draft = [...held].find(draft => !draft.isOpen && draft.purpose === purpose)
    if (draft)
      draft.isOpen = draft.isResumed = true
    return draft
  }

  /** whether it outlasts the page */
  get isKept(): boolean {
    return this.draft.isKept.value
  }

  private unfinished(): StoredNote | undefined {
    const written = writtenIn(this.content)
    return written && written !== this.given ? { ...this.content, files: filesOf(this.content.files), unanswered: this.unanswered.things } : undefined
  }

  /** Shows it in a form, which goes on with the form's content. */
  fill(content: NoteContent): void {
    this.content = Object.assign(content, this.content)
  }

  /** Hears that people have changed the content. */
  changed(): void {
    const { text, files, poll } = this.content
    // Whoever begins anew means another note, though it may say the same.
    if (!text.trim() && !files.length && !poll)
      this.unanswered.things = []
    this.draft.scheduleSave()
  }

  save(): void {
    this.draft.save()
  }

  close(): void {
    this.isOpen = false
    this.rest()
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
  private async filesArrived(): Promise<boolean> {
    const coming = this.content.files.filter(isComing)
    const ends = await Promise.all(coming.map(({ arrival }) => arrival))
    // Meanwhile there may be more.
    return !coming.length || (!ends.includes(null) && this.filesArrived())
  }

  /** Posts the note, once its files are there and `isReady` is settled. Tells whether it's there now. */
  post(isReady?: Promise<unknown>): Promise<boolean> {
    this.sending ??= this.send(isReady).finally(() => {
      this.sending = undefined
      this.save()
      this.rest()
    })
    return this.sending
  }

  private async send(isReady?: Promise<unknown>): Promise<boolean> {
    const [hasFiles] = await Promise.all([this.filesArrived(), isReady])
    // People have heard what was refused, and may want to say something else now.
    if (!hasFiles)
      return false
    // By now another form may show it.
    const { visibility, recipients, files } = this.content
    if (visibility === 'specified' && !recipients.length)
      throw new Error(i18n.ts.noRecipients)
    const { text } = await findPosted(this.content, this.bodyOf, this.unanswered.things) ?? await this.sendAnew()
    if (text)
      rememberHashtags(text)
    // What has been added since isn't in it.
    Object.assign(this.content, { text: '', files: this.content.files.filter(({ id }) => !files.some(file => file.id === id)), poll: null, quoteId: null, account: null })
    this.given = writtenIn({ ...this.content, files: [] })
    this.unanswered.things = []
    return true
  }

  private async sendAnew(): Promise<NoteDraftBody> {
    const { account, files } = this.content
    const request = requestOf(this.content, this.bodyOf)
    let body = this.bodyOf(this.content)
    const credential = await credentialOf(account)
    if (credential)
      body.fileIds &&= (await filesForAccount(filesOf(files), credential)).map(({ id }) => id)
    body = await rewrittenByPlugins(body)
    const sending = this.unanswered.send({ request, body, since: serverNow(), after: newestId }, () => sendNote(body, credential))
    this.save()
    newestId = await sending
    return body
  }

  /** Lets go of it once nothing of it is in this window any more. */
  private rest(): void {
    if (this.isOpen || this.content.files.some(isComing) || this.sending)
      return
    held.delete(this)
    this.forget()
    this.draft.letGo()
    this.draft.stop()
  }
}

function requestOf(content: NoteContent, bodyOf: BodyOf): string {
  const { text, ...body } = bodyOf(content)
  return JSON.stringify([content.account?.id, text?.trim(), body], (_, value) => value ?? undefined)
}

/** The note as it went out, if it has got to the server, though nobody has heard of it. Whatever else was sent was another one. */
async function findPosted(content: NoteContent, bodyOf: BodyOf, unanswered: readonly SentNote[]): Promise<NoteDraftBody | undefined> {
  const { account } = content
  const request = requestOf(content, bodyOf)
  for (const sent of unanswered.filter(sent => sent.request === request)) {
    const credential = await credentialOf(account)
    const note = await findSent(sent, page => apiRequest('users/notes', { userId: (account ?? $i!).id, ...page }, credential), note => isSame(sent.body, note))
    if (note) {
      newestId = note.id
      return sent.body
    }
  }
}

/** What was left unfinished, if no other form has it. */
export async function takeDraft(purpose: string, begun: NoteContent, bodyOf: BodyOf): Promise<HeldDraft | undefined> {
  const closed = HeldDraft.takeClosed(purpose)
  if (closed)
    return closed
  const taken = await drafts.take(purpose)
  if (!taken)
    return undefined
  const { files = [], unanswered = [], ...stored } = taken.content
  const content = { ...begun, ...stored, files: files.filter(Boolean).map(attached) }
  // Whoever wants to write doesn't wait for a slow server: it's asked again before the note is sent once more.
  if (!await inTime(findPosted(content, bodyOf, unanswered), 5000).catch(() => undefined))
    return new HeldDraft(taken, content, bodyOf)
  drafts.delete(taken.key)
  taken.letGo()
  return takeDraft(purpose, begun, bodyOf)
}

export async function newDraft(purpose: string, ...rest: [NoteContent, BodyOf, given: string]): Promise<HeldDraft> {
  return new HeldDraft(await drafts.begin(purpose), ...rest)
}
