import type { None } from './paging'

export interface MessagingEndpoints {
  'messaging/messages/create': { params: { userId?: string, text?: string | null }, result: unknown }
  'i/read-all-messaging-messages': { params: None, result: void }
}
