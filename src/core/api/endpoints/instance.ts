import type { InstanceMeta } from '../records/instance'
import type { None } from './paging'

export interface InstanceEndpoints {
  'meta': { params: { detail?: boolean }, result: InstanceMeta }
  'release': { params: None, result: { version: string, notes: string, screenshots: string[] } }
  'latest-version': { params: None, result: { tag_name: string } }
  'sw/register': { params: { endpoint: string, auth: string, publickey: string }, result: unknown }
}
