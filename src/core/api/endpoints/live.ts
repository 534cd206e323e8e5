/*
 * Types the calls behind live streams and their chat, each endpoint's name paired with what it
 * takes and what it answers. A stream is fetched by a user's id, while its moderators and chat
 * messages are listed and added by the stream's own id.
 */
import type { LiveStream, StreamChatMessage, StreamKeys, StreamModerator } from '../records/live'
import type { OfUser } from './users'

interface OfStream {
  streamId: string
}

/**
 * `StreamKeys` are declared in the answer of `live/create` alone; `live/get` is typed without
 * them.
 */
export interface LiveEndpoints {
  'live/create': { params: { title: string, autoPost: boolean }, result: LiveStream & StreamKeys }
  'live/get': { params: OfUser, result: LiveStream | null }
  /** a note's id or address */
  'live/add-note': { params: { noteInput: string }, result: void }
  'live/moderators/list': { params: OfStream, result: StreamModerator[] }
  'live/moderators/add': { params: OfStream & { username: string }, result: Pick<StreamModerator, 'id' | 'userId' | 'assignedBy' | 'createdAt'> }
  'live/moderators/remove': { params: OfStream & { moderatorId: string }, result: void }
  /** newest first */
  'live-chat/messages': { params: OfStream & { limit: number }, result: StreamChatMessage[] }
  'live-chat/create': { params: OfStream & { text: string }, result: void }
  'live-chat/delete': { params: { messageId: string }, result: void }
}
