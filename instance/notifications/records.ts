/*
 * Declares how notifications and push tokens are stored; a notification holds ids, from which its
 * user and note are looked up when it's shown.
 */
import type { Notification } from '@/core/api/records/notification'
import { Table } from '../table'

export interface StoredNotification extends Omit<Notification, 'user' | 'note'> {
  notifieeId: string
  noteId?: string
}

export function tables() {
  return {
    notifications: new Table<StoredNotification>(),
    /** phones that want pushes */
    pushTokens: new Table<{ id: string, userId: string }>(),
  }
}
