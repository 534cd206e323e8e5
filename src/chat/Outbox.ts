import type { ChatContent, Outgoing, Waiting } from './chatContent'
import type { ChatSummary } from './chats'
import type { DriveFile } from '@/core/api/records/drive'
import type { MessagingMessage } from '@/core/api/records/messaging'
import type { TakenDraft } from '@/core/DraftShelf'
import type { Attachment } from '@/drive/attachments'
import { EventEmitter } from 'eventemitter3'
import { effectScope, shallowReactive, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { finishBeforeReload } from '@/core/client'
import { DraftShelf } from '@/core/DraftShelf'
import { LateSaver } from '@/core/LateSaver'
import { showError } from '@/core/popups/dialogs'
import { readStored, removeStored } from '@/core/storage'
import { attachable, attached, filesOf, isComing } from '@/drive/attachments'
import { i18n } from '@/locales/i18n'
import { emptyContent, isSame, messagesFrom, putBack, takeOut } from './chatContent'
import { partnerOf } from './chats'

/** A message that the server may have got: nobody has told. */
interface Doubt {
  message: Outgoing
  /** Newer than this one it must be. */
  after: string
}

type StoredContent = Omit<ChatContent, 'files'> & { files: DriveFile[], doubt: Doubt | null }

type Messages = readonly MessagingMessage[]

/**
 * What somebody writes in one conversation: it's theirs until the server has it, whatever happens to the page.
 * Messages go out one after the other, so that they keep their order. It tells when it has tried to send them, and
 * whether the server has accepted everything.
 */
export class Outbox extends EventEmitter<{ tried: [isAccepted: boolean] }> {
  readonly content = shallowReactive<ChatContent>(emptyContent())
  /** The first is on its way. */
  private waiting: Waiting[] = []
  private sending: Promise<boolean> | null = null
  private doubt: Doubt | null = null
  private known: Messages = []
  /** the newest message of one's own that the server has told of */
  private lastSent = ''
  private readonly saver = new LateSaver(() => this.save())
  /** Changes that wait while an input method composes: it would lose its text. */
  private afterComposing: (() => void)[] | null = null

  constructor(
    private readonly drafts: DraftShelf<StoredContent>,
    private readonly draft: TakenDraft<StoredContent>,
    private readonly deliver: (message: Outgoing) => Promise<{ id: string } | null>,
  ) {
    super()
    const { doubt = null, files = [], ...content } = draft.content ?? {}
    Object.assign(this.content, content, { files: files.map(attached) })
    this.doubt = doubt
    // It outlives the page that has opened it.
    effectScope(true).run(() => watch(this.content, () => this.saver.schedule()))
  }

  answer(message: MessagingMessage | null): void {
    this.content.reply = message
  }

  /** Files that are still on their way belong to the message already: whoever sends it sends them, too. */
  attach(attachments: Attachment[]): void {
    this.content.files = attachable([...this.content.files, ...attachments])
    for (const { arrival } of attachments.filter(isComing))
      arrival.then(() => this.content.files = attachable(this.content.files))
  }

  /** Sends what is in the composer. True when the server has accepted everything. */
  async send(): Promise<boolean> {
    this.waiting.push(...messagesFrom(this.content))
    this.fill(emptyContent())
    this.sending ??= this.sendWaiting().finally(() => this.sending = null).then((isAccepted) => {
      this.emit('tried', isAccepted)
      return isAccepted
    })
    finishBeforeReload(this.sending)
    return this.sending
  }

  private async sendWaiting(): Promise<boolean> {
    while (this.waiting.length) {
      const { text, attachment, reply } = this.waiting[0]!
      const file = attachment ? attachment.file ?? await attachment.arrival ?? null : null
      // People have been told that it was refused. Without it, they may want to say something else.
      if (attachment && !file) {
        this.returnWaiting()
        return false
      }
      const message = { text, file, reply }
      this.doubt = { message, after: this.newestKnown() }
      this.save()
      try {
        const sent = await this.deliver(message)
        this.lastSent = sent?.id ?? this.lastSent
      }
      catch (error) {
        if (isAPIError(error))
          this.doubt = null
        if (!this.doubt || !this.known.some(this.isDoubted)) {
          this.returnWaiting()
          showError(error, { title: i18n.ts._messaging.cannotSend })
          return false
        }
      }
      this.waiting.shift()
      this.doubt = null
      this.save()
    }
    return true
  }

  private returnWaiting(): void {
    this.change(() => {
      const unsent = this.waiting
      this.waiting = []
      this.fill(putBack(unsent, this.content))
    })
  }

  /** Hears of the conversation's messages: one whose answer was lost may be among them. */
  recognise(messages: Messages): void {
    this.known = messages
    if (this.waiting.length || !this.doubt || !messages.some(this.isDoubted))
      return
    const { message } = this.doubt
    this.doubt = null
    this.change(() => this.fill(takeOut(message, this.content)))
  }

  private isDoubted = (message: MessagingMessage): boolean =>
    !!this.doubt && message.userId === $i?.id && message.id > this.doubt.after && isSame(this.doubt.message, message)

  private newestKnown(): string {
    const newest = this.known.at(-1)?.id ?? ''
    return newest > this.lastSent ? newest : this.lastSent
  }

  private fill(content: ChatContent): void {
    Object.assign(this.content, content)
    this.save()
  }

  /** While an input method composes, nobody else writes into the text. */
  setComposing(isComposing: boolean): void {
    const changes = this.afterComposing
    this.afterComposing = isComposing ? changes ?? [] : null
    if (!isComposing)
      changes?.forEach(change => change())
  }

  private change(change: () => void): void {
    if (this.afterComposing)
      this.afterComposing.push(change)
    else
      change()
  }

  /** Stores it as if nothing that is on its way would arrive. */
  private save(): void {
    this.saver.cancel()
    const { text, files, reply } = putBack(this.waiting, this.content)
    const content = { text, files: filesOf(files), reply, doubt: this.doubt }
    if (text || content.files.length || reply)
      this.drafts.write(this.draft.key, content)
    else
      this.drafts.delete(this.draft.key)
  }
}

const drafts = new DraftShelf<StoredContent>('chatDrafts')
const outboxes = new Map<string, Promise<Outbox>>()

/** The one of a conversation, for as long as the app is open. Each window writes a draft of its own. */
export function outboxOf(chat: ChatSummary): Promise<Outbox> {
  const outbox = outboxes.get(chat.id) ?? openOutbox(chat)
  outboxes.set(chat.id, outbox)
  return outbox
}

async function openOutbox(chat: ChatSummary): Promise<Outbox> {
  adoptOld(chat.id)
  const draft = await drafts.open(chat.id)
  return new Outbox(drafts, draft, ({ text, file, reply }) => apiRequest('messaging/messages/create', {
    ...partnerOf(chat),
    ...(text ? { text } : {}),
    ...(file ? { fileId: file.id } : {}),
    ...(reply ? { replyId: reply.id } : {}),
  }))
}

/** Once all windows shared one draft. */
function adoptOld(chatId: string): void {
  const key = `chatDraft:${$i?.id}:${chatId}` as const
  const old = readStored(key)
  removeStored(key)
  if (old)
    drafts.leave(chatId, old as StoredContent)
}
