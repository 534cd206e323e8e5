export interface MessagingEndpoints {
  'messaging/messages/create': { params: { userId?: string, text?: string | null }, result: unknown }
}
