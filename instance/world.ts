import type { Database } from './database'
import type { Stream } from './stream/stream'
import type { InstanceMeta } from '@/core/api/records/instance'

/** The local instance sends no mail: it keeps them here and prints them. */
export interface Mail {
  to: string
  subject: string
  link: string
}

/** All that the instance's parts share. */
export interface World {
  /** scheme, host and port, no trailing slash */
  url: string
  db: Database
  stream: Stream
  meta: InstanceMeta
  folder: string | null
  mails: Mail[]
  sendMail: (mail: Mail) => void
}

/** Own files are stored by their path, because the instance may run on another port tomorrow. */
export function addressOf<T extends string | null>({ url }: Pick<World, 'url'>, path: T): T {
  return (path?.startsWith('/') ? url + path : path) as T
}
