/*
 * Types the requests about the instance itself: its description, announcements, versions and
 * splash, and the registration for push messages.
 */
import type { Announcement } from '../records/collections'
import type { InstanceMeta } from '../records/instance'
import type { None, Paging } from './paging'

/**
 * `sw/register` takes the parts of a browser's push subscription. Its answer is `unknown`, so it
 * has to be narrowed before use.
 */
export interface InstanceEndpoints {
  'meta': { params: { detail?: boolean }, result: InstanceMeta }
  'announcements': { params: Paging, result: Announcement[] }
  'i/read-announcement': { params: { announcementId: string }, result: void }
  'release': { params: None, result: { version: string, notes: string, screenshots: string[] } }
  'latest-version': { params: None, result: { tag_name: string } }
  /** texts and picture addresses of the splash */
  'custom-motd': { params: None, result: string[] }
  'custom-splash-icons': { params: None, result: string[] }
  'sw/register': { params: { endpoint: string, auth: string, publickey: string }, result: unknown }
}
