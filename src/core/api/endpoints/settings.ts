/*
 * Types the calls by which staff read and change the instance's settings, send mail and manage
 * relays. Settings are read as `AdminMeta` but written as `AdminMetaChanges`. Relays have no id in
 * their records: `inbox` is what adds and removes them.
 */
import type { AdminMeta, AdminMetaChanges } from '../records/adminMeta'
import type { None } from './paging'

export interface RelayRecord {
  inbox: string
  status: 'requesting' | 'accepted' | 'rejected'
}

/** What the instance's staff sets for everybody. */
export interface SettingsEndpoints {
  'admin/meta': { params: None, result: AdminMeta }
  'admin/update-meta': { params: AdminMetaChanges, result: void }
  'admin/send-email': { params: { to: string, subject: string, text: string }, result: void }
  /** no ids: to everybody */
  'admin/mass-email': { params: { userIds: string[], subject: string, text: string, html: string | null }, result: void }
  'admin/relays/list': { params: None, result: RelayRecord[] }
  'admin/relays/add': { params: { inbox: string }, result: void }
  'admin/relays/remove': { params: { inbox: string }, result: void }
}
