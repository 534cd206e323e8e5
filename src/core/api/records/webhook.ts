import type { WebhookEvent } from '../vocabularies'

/** An address that the server calls when something happens to an account. */
export interface Webhook {
  id: string
  /** may be empty */
  name: string
  url: string
  secret: string
  on: WebhookEvent[]
  /** false while it's paused */
  active: boolean
  /** HTTP status and time of the last call; null before the first */
  latestStatus: number | null
  latestSentAt: string | null
}
