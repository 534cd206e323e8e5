import type { NoteContent } from './noteContent'
import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import type { DriveFile } from '@/core/api/records/drive'
import type { TakenDraft } from '@/core/drafts/DraftShelf'
import type { Sending } from '@/core/drafts/Unanswered'
import type { Attachment } from '@/drive/attachments'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { serverNow } from '@/core/api/serverTime'
import { DraftShelf, purposeOf } from '@/core/drafts/DraftShelf'
import { OpenDraft } from '@/core/drafts/OpenDraft'
import { findSent, Unanswered } from '@/core/drafts/Unanswered'
import { holdWork } from '@/core/drafts/unsaved'
import { inTime } from '@/core/inTime'
import { attachable, attached, filesOf, isComing } from '@/drive/attachments'
import { i18n } from '@/locales/i18n'
import { filesForAccount } from './filesForAccount'
import { rememberHashtags } from './hashtagHistory'
import { isSent } from './noteBody'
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

type BodyOf = (content: NoteContent) => NoteDraftBody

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

/**
 * An unfinished note while a form shows it, or while something of it is still on its way. No other form has it meanwhile, in no window.
 *
 * A post takes these steps: `OvPostForm` fills `content` and calls `post`, which waits for the files. `findPosted` looks
 * whether an earlier try has got there. If not, `sendAnew` lets plugins rewrite it, and `sendNote` asks for `notes/create`.
 * Then `end` empties the draft. The note itself comes back by the stream, as everybody's do (`timeline/timelines.ts`).
 */
export class HeldDraft extends OpenDraft<StoredNote> {
  /** that of its latest form */
  content: NoteContent
  /** whether it was left unfinished earlier, recipients included */
  isResumed: boolean
  /** while the note is on its way; tells whether it has got there */
  sending: Promise<boolean> | undefined
  private isOpen = true
  private readonly unanswered: Unanswered<SentNote>
  private readonly forget = holdWork({ isUnsaved: () => this.content.files.some(isComing), name: () => i18n.ts.note })

  /** `given` is what stood in the form before anybody wrote: that alone is no draft. */
  constructor(taken: TakenDraft<StoredNote>, begun: NoteContent, private readonly bodyOf: BodyOf, private given = '') {
    super(drafts, purposeOf(taken.key), () => {
      const written = writtenIn(this.content)
      return written && written !== this.given ? { ...this.content, files: filesOf(this.content.files), unanswered: this.unanswered.things } : undefined
    })
    const { files = [], unanswered, ...left } = this.hold(taken) ?? {}
    this.content = taken.content ? { ...begun, ...left, files: files.filter(Boolean).map(attached) } : begun
    this.isResumed = !!left.recipients
    this.unanswered = new Unanswered(unanswered)
    held.add(this)
  }

  /** What was left unfinished, if no other form has it. */
  static async take(purpose: string, begun: NoteContent, bodyOf: BodyOf): Promise<HeldDraft | undefined> {
    const closed = [...held].find(draft => !draft.isOpen && draft.purpose === purpose)
    if (closed) {
      closed.isOpen = closed.isResumed = true
      return closed
    }
    const taken = await drafts.take(purpose)
    const draft = taken && new HeldDraft(taken, begun, bodyOf)
    // Whoever wants to write doesn't wait for a slow server: it's asked again before the note is sent once more.
    if (!draft || !await inTime(draft.findPosted(), 5000).catch(() => undefined))
      return draft
    draft.end()
    draft.close()
    return HeldDraft.take(purpose, begun, bodyOf)
  }

  static async begin(purpose: string, ...rest: [content: NoteContent, bodyOf: BodyOf, given: string]): Promise<HeldDraft> {
    return new HeldDraft(await drafts.begin(purpose), ...rest)
  }

  /** Hears that people have changed the content. */
  changed(): void {
    const { text, files, poll } = this.content
    // Whoever begins anew means another note, though it may say the same.
    if (!text.trim() && !files.length && !poll)
      this.unanswered.things = []
    this.scheduleSave()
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

  /** Posts the note once its files are there and `isReady` is settled. Tells whether it's there now. */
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
    const content = { ...this.content }
    if (content.visibility === 'specified' && !content.recipients.length)
      throw new Error(i18n.ts.noRecipients)
    const { text } = await this.findPosted(content) ?? await this.sendAnew(content)
    if (text)
      rememberHashtags(text)
    this.end(content.files)
    return true
  }

  private requestOf(content: NoteContent): string {
    const { text, ...body } = this.bodyOf(content)
    return JSON.stringify([content.account?.id, text?.trim(), body], (_, value) => value ?? undefined)
  }

  /** The note as it went out, if it has got to the server though nobody has heard of it. Whatever else was sent was another one. */
  private async findPosted(content = this.content): Promise<NoteDraftBody | undefined> {
    const { account } = content
    const request = this.requestOf(content)
    for (const sent of this.unanswered.things.filter(sent => sent.request === request)) {
      const credential = await credentialOf(account)
      const note = await findSent(sent, page => apiRequest('users/notes', { userId: (account ?? $i!).id, ...page }, credential), note => isSent(sent.body, note))
      newestId = note?.id ?? newestId
      if (note)
        return sent.body
    }
  }

  private async sendAnew(content: NoteContent): Promise<NoteDraftBody> {
    const written = this.bodyOf(content)
    const credential = await credentialOf(content.account)
    if (credential)
      written.fileIds &&= (await filesForAccount(filesOf(content.files), credential)).map(({ id }) => id)
    const body = await rewrittenByPlugins(written)
    const sending = this.unanswered.send({ request: this.requestOf(content), body, since: serverNow(), after: newestId }, () => sendNote(body, credential))
    this.save()
    try {
      newestId = await sending
    }
    catch (error) {
      // Nobody has to hear of an answer that was lost behind a note that is there.
      if (!await this.findPosted(content).catch(() => undefined))
        throw error
    }
    return body
  }

  /** The note is there. What has been added since isn't in it. */
  private end(posted: readonly Attachment[] = this.content.files): void {
    Object.assign(this.content, { text: '', files: this.content.files.filter(({ id }) => !posted.some(file => file.id === id)), poll: null, quoteId: null, account: null })
    this.given = writtenIn({ ...this.content, files: [] })
    this.unanswered.things = []
    this.save()
  }

  /** Lets go of it once nothing of it is in this window any more. */
  private rest(): void {
    if (this.isOpen || this.content.files.some(isComing) || this.sending)
      return
    held.delete(this)
    this.forget()
    this.letGo()
    this.stop()
  }
}
