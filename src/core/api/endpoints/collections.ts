import type { Antenna, UserGroup, UserList } from '../records/collections'
import type { None } from './paging'

export interface CollectionEndpoints {
  'users/lists/list': { params: None, result: UserList[] }
  'users/lists/show': { params: { listId: string }, result: UserList }
  'users/lists/push': { params: { listId: string, userId: string }, result: void }
  'users/groups/owned': { params: None, result: UserGroup[] }
  /** without the owned ones */
  'users/groups/joined': { params: None, result: UserGroup[] }
  'users/groups/show': { params: { groupId: string }, result: UserGroup }
  'users/groups/invite': { params: { groupId: string, userId: string }, result: void }
  'users/groups/invitations/accept': { params: { invitationId: string }, result: void }
  'users/groups/invitations/reject': { params: { invitationId: string }, result: void }
  'antennas/list': { params: None, result: Antenna[] }
  'antennas/show': { params: { antennaId: string }, result: Antenna }
  'antennas/mark-read': { params: { antennaId: string }, result: true }
}
