import type { ChatContent, Outgoing, SentMessage, StoredContent } from './chatContent'
import type { ChatSummary } from './chats'
import type { MessagingMessage } from '@/core/api/records/messaging'
import type { OpenDraft } from '@/core/drafts/OpenDraft'
import type { Attachment } from '@/drive/attachments'
import { EventEmitter } from 'eventemitter3'
import { effectScope, shallowReactive, watch } from 'vue'
import { apiRequest } from '@/core/api/request'
import { serverNow } from '@/core/api/serverTime'
import { finishBeforeReload } from '@/core/client'
import { DraftShelf } from '@/core/drafts/DraftShelf'
import { useDraft } from '@/core/drafts/OpenDraft'
import { findSent, Unanswered } from '@/core/drafts/Unanswered'
import { isAttended } from '@/core/input/attendance'
import { showError } from '@/core/popups/dialogs'
import { taskQueue } from '@/core/taskQueue'
import { attachable, attached, filesOf, isComing, without } from '@/drive/attachments'
import { i18n } from '@/locales/i18n'
import { emptyContent, firstMessage, isEmpty, isReady, isSent, putBack, takeOut } from './chatContent'
import { partnerOf } from './chats'

const drafts = new DraftShelf<StoredContent>('chatDrafts')

/**
 * What somebody writes in one conversation: it's theirs until the server has it, whatever happens to the page.
 * Messages go out one after the other, so that they keep their order; only a file that is still on its way holds up no text.
 * Whoever shows the conversation is told when it has tried to send them, and whether the server has accepted all that were ready.
 */
export class Outbox extends EventEmitter<{ tried: [isAccepted: boolean] }> {
  readonly content = shallowReactive<ChatContent>(emptyContent())
  /** what has been sent and isn't with the server yet */
  readonly waiting = shallowReactive<ChatContent[]>([])
  /** what has failed and isn't in the composer again yet */
  readonly returning: ChatContent[] = []
  private readonly draft: OpenDraft<StoredContent>
  private readonly inTurn = taskQueue(1)
  /** the file whose message is on its way */
  private leaving: Attachment | undefined
  /** the id of the newest message that the server has told of */
  private newest = ''
  /** the ids of those that are known to have been sent from here: none stands for two */
  private readonly arrived = new Set<string>()
  /** Changes that wait while an input method composes: it would lose its text. */
  private afterComposing: (() => void)[] | null = null

  constructor(
    chatId: string,
    private readonly deliver: (message: Outgoing) => Promise<{ id: string }>,
    /** Asks for the newest messages of the conversation. */
    private readonly ask: (page: { limit: number, untilId?: string }) => Promise<MessagingMessage[]>,
  ) {
    super()
    // It outlives the page that has opened it.
    this.draft = effectScope(true).run(() => {
      watch(this.content, (content) => {
        // Whoever begins anew means another message, though it may say the same.
        if (isEmpty(content) && content.unanswered.length)
          content.unanswered = []
      })
      return useDraft(drafts, chatId, () => this.unsent())
    })!
  }

  async open(): Promise<this> {
    const { files = [], ...left } = await this.draft.open() ?? {}
    Object.assign(this.content, left, { files: files.map(attached) })
    return this
  }

  /** All that is lost if nothing that is on its way arrives. */
  private unsent(): StoredContent | undefined {
    const all = putBack([...this.returning, ...this.waiting], this.content)
    const content = { ...all, files: filesOf(all.files) }
    return isEmpty(content) ? undefined : content
  }

  answer(message: MessagingMessage | null): void {
    this.content.reply = message
  }

  /** Files that are still on their way belong to the message already: whoever sends it sends them, too. */
  attach(attachments: Attachment[]): void {
    this.content.files = attachable([...this.content.files, ...attachments])
    for (const attachment of attachments.filter(isComing)) {
      attachment.arrival.then((file) => {
        this.content.files = attachable(this.content.files)
        if (!file)
          this.remove(attachment)
        this.sendWaiting()
      })
    }
  }

  /** Takes a file away, also from what has been sent. A text that has lost its last one comes back: people may want to say something else now. */
  remove(attachment: Attachment): void {
    this.content.files = without(this.content.files, attachment)
    const sent = this.waiting.find(({ files }) => files.includes(attachment))
    if (!sent || attachment === this.leaving)
      return
    sent.files = without(sent.files, attachment)
    this.giveBack(content => content === sent && !sent.files.length)
  }

  /** Sends what is in the composer. */
  send(): void {
    this.waiting.push(shallowReactive({ ...this.content, text: this.content.text.trim() }))
    Object.assign(this.content, emptyContent())
    this.draft.save()
    this.sendWaiting()
  }

  private sendWaiting(): void {
    finishBeforeReload(this.inTurn(async () => void this.emit('tried', await this.sendReady())))
  }

  private async sendReady(): Promise<boolean> {
    for (let content = this.waiting.find(isReady); content; content = this.waiting.find(isReady)) {
      try {
        if (content.unanswered.length) {
          await this.settle(content)
          content.unanswered = []
        }
        else {
          await this.sendFirst(content)
        }
      }
      catch (error) {
        this.giveBack(other => other === content || isReady(other))
        showError(error, { title: i18n.ts._messaging.cannotSend })
        return false
      }
      this.takeWaiting(isEmpty)
      this.draft.save()
    }
    return true
  }

  private async sendFirst(content: ChatContent): Promise<void> {
    const message = firstMessage(content)
    const sent = { ...message, since: serverNow(), after: this.newest }
    const unanswered = new Unanswered<SentMessage>()
    const sending = unanswered.send(sent, () => this.deliver(message))
    content.unanswered = unanswered.things
    this.draft.save()
    this.leaving = content.files[0]
    try {
      this.arrive(sent, await sending, content)
    }
    catch (error) {
      const isRefused = !unanswered.things.length
      if (isRefused)
        content.unanswered = []
      await this.settle(content).catch(() => {})
      if (isRefused || content.unanswered.length)
        throw error
    }
    finally {
      this.leaving = undefined
    }
  }

  /** Leaves out what has arrived, though nobody has told. */
  private async settle(content: ChatContent): Promise<void> {
    for (const sent of content.unanswered) {
      // What is listed counts as read, and people may be elsewhere by now.
      if (!this.listenerCount('tried') || !isAttended())
        throw new Error('Nobody looks at the conversation')
      const found = await findSent(sent, this.ask, message => this.isSent(sent, message))
      if (found)
        this.arrive(sent, found, content)
    }
  }

  private isSent(sent: SentMessage, message: MessagingMessage): boolean {
    return !this.arrived.has(message.id) && isSent(sent, message)
  }

  private arrive(sent: SentMessage, message: { id: string }, content: ChatContent): void {
    this.hear(message)
    this.arrived.add(message.id)
    Object.assign(content, takeOut(sent, content))
  }

  private hear({ id }: { id: string }): void {
    if (id > this.newest)
      this.newest = id
  }

  private takeWaiting(isWanted: (content: ChatContent) => boolean): ChatContent[] {
    const taken = this.waiting.filter(isWanted)
    this.waiting.splice(0, Infinity, ...this.waiting.filter(content => !taken.includes(content)))
    return taken
  }

  private giveBack(isUnsent: (content: ChatContent) => boolean): void {
    this.returning.push(...this.takeWaiting(isUnsent))
    this.change(() => Object.assign(this.content, putBack(this.returning.splice(0), this.content)))
  }

  /** Hears of the conversation's messages: one whose answer was lost may be among them. */
  recognise(messages: readonly MessagingMessage[]): void {
    messages.forEach(message => this.hear(message))
    this.change(() => {
      for (const content of [...this.returning, ...this.waiting, this.content]) {
        for (const sent of content.unanswered) {
          const found = messages.find(message => this.isSent(sent, message))
          if (found)
            this.arrive(sent, found, content)
        }
      }
    })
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
}

const outboxes = new Map<string, Promise<Outbox>>()

/** The one of a conversation, for as long as the app is open. Each window writes a draft of its own. */
export function outboxOf(chat: ChatSummary): Promise<Outbox> {
  const partner = partnerOf(chat)
  const outbox = outboxes.get(chat.id) ?? new Outbox(
    chat.id,
    message => apiRequest('messaging/messages/create', { ...partner, ...message }),
    page => apiRequest('messaging/messages', { ...page, reversed: true, ...partner }),
  ).open()
  outboxes.set(chat.id, outbox)
  return outbox
}
