/*
 * Shows a stored group to clients: the owner, kept apart from userIds, comes first in the list and
 * counts in memberCount.
 */
import type { UserGroup } from '@/core/api/records/collections'

export interface StoredGroup {
  id: string
  name: string
  ownerId: string
  /** the other members */
  userIds: string[]
}

export function membersOf({ ownerId, userIds }: StoredGroup): string[] {
  return [ownerId, ...userIds]
}

export function groupFor(group: StoredGroup): UserGroup {
  const userIds = membersOf(group)
  return { id: group.id, name: group.name, userIds, memberCount: userIds.length }
}
