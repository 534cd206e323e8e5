/*
 * Types the calls that list, show, create and update webhooks; both writes share `Draft`, and only
 * an update carries `active`.
 */
import type { Webhook } from '../records/webhook'
import type { Paging } from './paging'

type Draft = Pick<Webhook, 'name' | 'url' | 'secret' | 'on'>

export interface WebhookEndpoints {
  'i/webhooks/list': { params: Paging, result: Webhook[] }
  'i/webhooks/show': { params: { webhookId: string }, result: Webhook }
  'i/webhooks/create': { params: Draft, result: void }
  'i/webhooks/update': { params: Draft & { webhookId: string, active: boolean }, result: void }
}
