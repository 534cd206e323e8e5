/*
 * Keeps the webhooks of members: lists, shows, creates and changes them. Each stored row carries
 * an ownerId beside the webhook itself; lookups compare it with the caller, and it is taken off
 * before a webhook is given out. New and changed addresses are checked before the table is
 * touched, so a refused request leaves nothing behind.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Forms } from '../parameters'
import type { Samples } from '../sampleWorld'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { WebhookEndpoints } from '@/core/api/endpoints/webhooks'
import type { Webhook } from '@/core/api/records/webhook'
import { webhookEvents } from '@/core/api/vocabularies'
import { member } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { page } from '../paging'
import { listOf, oneOf, paged, shortText, text, yesOrNo } from '../parameters'
import { Table } from '../table'

// They can be kept and changed here, but nothing is ever sent.

export function tables() {
  return {
    webhooks: new Table<Webhook & { ownerId: string }>(),
  }
}

export function addSamples({ db }: World, { personNamed, ago }: Samples) {
  // Each entry holds only what differs from the defaults below, to show a hook that succeeded, one
  // that failed, one switched off and one without a name that was never sent to.
  const states: Partial<Webhook>[] = [
    { name: 'Door bell', latestStatus: 204, latestSentAt: ago(2).toISOString() },
    { name: 'Old printer', latestStatus: 500, latestSentAt: ago(30).toISOString(), on: ['mention'] },
    { name: 'Holiday lights', active: false, latestStatus: 200, latestSentAt: ago(400).toISOString() },
    { name: '', on: ['follow', 'followed'] },
  ]
  for (const state of states) {
    // The state is spread last so that it wins: 'Old printer' ends with just 'mention', while
    // 'Door bell' keeps all events. The events are copied, so that no hook shares its array with
    // the vocabulary.
    db.webhooks.add({
      id: newId(),
      ownerId: personNamed('mira').id,
      url: 'https://home.example/hook',
      secret: 'otter',
      on: [...webhookEvents],
      active: true,
      latestStatus: null,
      latestSentAt: null,
      name: '',
      ...state,
    })
  }
}

/**
 * Shared by creating and changing, so both take the same fields under the same limits.
 */
const draft: Forms<WebhookEndpoints['i/webhooks/create']['params']> = {
  name: shortText,
  url: shortText,
  secret: shortText,
  on: listOf(oneOf(webhookEvents)),
}

export const endpoints: Answers<WebhookEndpoints> = {
  'i/webhooks/list': member(paged, (paging, { me, db }) => page(db.webhooks, paging, ({ ownerId }) => ownerId === me.id).map(webhookFor)),
  'i/webhooks/show': member({ webhookId: text }, ({ webhookId }, { me, db }) => webhookFor(ownWebhook(db, me, webhookId))),
  'i/webhooks/create': member(draft, (given, { me, db }) => {
    requireWebAddress(given.url)
    // The last four fields come from here and not from the request: a new hook is active and has
    // no delivery to report.
    db.webhooks.add({ ...given, id: newId(), ownerId: me.id, active: true, latestStatus: null, latestSentAt: null })
  }),
  'i/webhooks/update': member({ ...draft, webhookId: text, active: yesOrNo }, ({ webhookId, ...given }, { me, db }) => {
    requireWebAddress(given.url)
    // Changes the stored row in place, once ownWebhook has found it to be the caller's. webhookId
    // was taken out before, or it would be stored as a field of its own.
    Object.assign(ownWebhook(db, me, webhookId), given)
  }),
}

/**
 * Drops ownerId, which exists only in the table and is no part of the Webhook type.
 */
function webhookFor({ ownerId, ...webhook }: Webhook & { ownerId: string }): Webhook {
  return webhook
}

function ownWebhook(db: Database, me: Person, id: string) {
  const webhook = db.webhooks.get(id)
  // Somebody else's webhook gives the same error as one that does not exist, so the answer does
  // not tell whether an id is in use. A missing row has no ownerId and fails the comparison too.
  return webhook?.ownerId === me.id ? webhook : fail('NO_SUCH_WEBHOOK')
}

function requireWebAddress(url: string) {
  if (!/^https?:\/\//.test(url) || !URL.canParse(url))
    fail('INVALID_PARAM', { param: 'url' })
}
