import type { ChatContent, Outgoing } from './chatContent'
import type { ChatSummary } from './chats'
import type { MessagingMessage } from '@/core/api/records/messaging'
import type { APIError } from '@/core/api/request'
import { effectScope, shallowReactive, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { finishBeforeReload } from '@/core/client'
import { LateSaver } from '@/core/LateSaver'
import { showError } from '@/core/popups/dialogs'
import { readStored, removeStored, writeStored } from '@/core/storage'
import { i18n } from '@/locales/i18n'
import { emptyContent, isEmpty, isSame, messagesFrom, putBack, takeOut } from './chatContent'
import { partnerOf } from './chats'

/** A message that the server may have got: nobody has told. */
interface Doubt {
  message: Outgoing
  /** Newer than this one it must be. */
  after: string
}

type Messages = readonly MessagingMessage[]

/**
 * What somebody writes in one conversation: it's theirs until the server has it, whatever happens to the page.
 * Messages go out one after the other, so that they keep their order.
 */
export class Outbox {
  readonly content = shallowReactive<ChatContent>(emptyContent())
  /** The first is on its way. */
  private waiting: Outgoing[] = []
  private sending: Promise<boolean> | null = null
  private doubt: Doubt | null = null
  private known: Messages = []
  /** the newest message of one's own that the server has told of */
  private lastSent = ''
  private readonly saver = new LateSaver(() => this.save())
  /** Changes that wait while an input method composes: it would lose its text. */
  private afterComposing: (() => void)[] | null = null

  constructor(
    private readonly key: string,
    private readonly deliver: (message: Outgoing) => Promise<{ id: string } | null>,
  ) {
    const { text, files, reply, doubt } = readStored(`chatDraft:${key}`) as Partial<ChatContent & { doubt: Doubt | null }> | null ?? {}
    Object.assign(this.content, { text: text ?? '', files: files ?? [], reply: reply ?? null })
    this.doubt = doubt ?? null
    // It outlives the page that has opened it.
    effectScope(true).run(() => watch(this.content, () => this.saver.schedule()))
  }

  answer(message: MessagingMessage | null): void {
    this.content.reply = message
  }

  /** Sends what is in the composer. True when the server has accepted everything. */
  async send(): Promise<boolean> {
    this.waiting.push(...messagesFrom(this.content))
    this.fill(emptyContent())
    this.sending ??= this.sendWaiting().finally(() => this.sending = null)
    finishBeforeReload(this.sending)
    return this.sending
  }

  private async sendWaiting(): Promise<boolean> {
    while (this.waiting.length) {
      const message = this.waiting[0]!
      this.doubt = { message, after: this.newestKnown() }
      this.save()
      try {
        const sent = await this.deliver(message)
        this.lastSent = sent?.id ?? this.lastSent
      }
      catch (error) {
        if (isRefusal(error))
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
    const content = putBack(this.waiting, this.content)
    if (isEmpty(content))
      removeStored(`chatDraft:${this.key}`)
    else
      writeStored(`chatDraft:${this.key}`, { ...content, doubt: this.doubt })
  }
}

/** Without the server's own account of it, a request may have broken off behind it. */
function isRefusal(error: unknown): boolean {
  return isAPIError(error) && !!((error as APIError).code || error.id || error.message)
}

const outboxes = new Map<string, Outbox>()

/** The one of a conversation, for as long as the app is open. */
export function outboxOf(chat: ChatSummary): Outbox {
  let outbox = outboxes.get(chat.id)
  if (!outbox) {
    outbox = new Outbox(`${$i?.id}:${chat.id}`, ({ text, file, reply }) => apiRequest('messaging/messages/create', {
      ...partnerOf(chat),
      ...(text ? { text } : {}),
      ...(file ? { fileId: file.id } : {}),
      ...(reply ? { replyId: reply.id } : {}),
    }))
    outboxes.set(chat.id, outbox)
  }
  return outbox
}
