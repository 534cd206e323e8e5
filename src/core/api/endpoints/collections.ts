import type { UserGroup, UserList } from '../records/collections'
import type { None, Paging } from './paging'

export interface CollectionEndpoints {
  /** all of them, unless a page is asked for */
  'users/lists/list': { params: Paging, result: UserList[] }
  'users/lists/show': { params: { listId: string }, result: UserList }
  'users/lists/create': { params: { name: string }, result: UserList }
  'users/lists/update': { params: { listId: string, name: string }, result: void }
  'users/lists/delete': { params: { listId: string }, result: void }
  'users/lists/delete-all': { params: None, result: void }
  'users/lists/push': { params: { listId: string, userId: string }, result: void }
  'users/lists/pull': { params: { listId: string, userId: string }, result: void }
  /** all of them, unless a page is asked for */
  'users/groups/owned': { params: Paging, result: UserGroup[] }
  /** without the owned ones; all of them, unless a page is asked for */
  'users/groups/joined': { params: Paging, result: UserGroup[] }
  'users/groups/show': { params: { groupId: string }, result: UserGroup }
  'users/groups/create': { params: { name: string }, result: UserGroup }
  'users/groups/update': { params: { groupId: string, name: string }, result: void }
  'users/groups/delete': { params: { groupId: string }, result: void }
  'users/groups/leave': { params: { groupId: string }, result: void }
  'users/groups/invite': { params: { groupId: string, userId: string }, result: void }
  'users/groups/pull': { params: { groupId: string, userId: string }, result: void }
  /** makes a member the owner */
  'users/groups/transfer': { params: { groupId: string, userId: string }, result: void }
  'users/groups/invitations/accept': { params: { invitationId: string }, result: void }
  'users/groups/invitations/reject': { params: { invitationId: string }, result: void }
}
