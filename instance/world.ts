import type { Database } from './database'
import type { Broadcast } from './live/Broadcast'
import type { Stream } from './stream/stream'
import type { AdminMeta } from '@/core/api/records/adminMeta'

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
  /** what people show live, by the id under which it's played */
  broadcasts: Map<string, Broadcast>
  /** all settings, secrets among them */
  meta: AdminMeta
  folder: string | null
  /** the client's settings that the host page carries */
  pageSettings: Record<string, string>
  mails: Mail[]
  sendMail: (mail: Mail) => void
}

/** Own files are stored by their path, because the instance may run on another port tomorrow. */
export function addressOf<T extends string | null>({ url }: Pick<World, 'url'>, path: T): T {
  return (path?.startsWith('/') ? url + path : path) as T
}

/** How an address that somebody sends back is stored. */
export function pathOf<T extends string | null>({ url }: Pick<World, 'url'>, address: T): T {
  return (address?.startsWith(`${url}/`) ? address.slice(url.length) : address) as T
}
