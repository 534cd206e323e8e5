import type { Webhook } from '@/core/api/records/webhook'
import type { WebhookEvent } from '@/core/api/vocabularies'
import type { BooleanField, FormSchema } from '@/ui/form/formSchema'
import { webhookEvents } from '@/core/api/vocabularies'
import { i18n } from '@/locales/i18n'

export const webhookFields = {
  name: { type: 'string', label: i18n.ts.name },
  url: { type: 'string', kind: 'url', label: 'URL' },
  // Browsers like to fill in the password of this site, which would then go to that address.
  secret: { type: 'string', kind: 'password', label: i18n.ts._webhook.secret, icon: 'ph-lock-bold', autocomplete: 'new-password' },
} satisfies FormSchema

function forEachEvent<T>(valueOf: (event: WebhookEvent) => T) {
  return Object.fromEntries(webhookEvents.map(event => [event, valueOf(event)])) as Record<WebhookEvent, T>
}

export const eventFields = forEachEvent((event): BooleanField => ({ type: 'boolean', label: event[0]!.toUpperCase() + event.slice(1) }))

/** What a form keeps of a webhook. */
export const webhookForm = { name: {}, url: {}, secret: { kind: 'password' }, ...forEachEvent(() => ({})) }

/** A switch for each event. */
export const switchesOf = (events: readonly WebhookEvent[]) => forEachEvent(event => events.includes(event))

export type WebhookValues = Pick<Webhook, 'name' | 'url' | 'secret'> & Record<WebhookEvent, boolean>

/** The webhook that a form with these values describes. */
export function webhookOf(values: WebhookValues) {
  const { name, url, secret } = values
  return { name, url, secret, on: webhookEvents.filter(event => values[event]) }
}
