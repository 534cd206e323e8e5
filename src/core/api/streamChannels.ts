import type { OwnAccount } from './records/account'
import type { DriveFile, DriveFolder } from './records/drive'
import type { StreamChatMessage } from './records/live'
import type { MessageReaction, MessagingMessage } from './records/messaging'
import type { NowPlayingSong } from './records/music'
import type { Note } from './records/note'
import type { Notification } from './records/notification'
import type { TextEmoji, UserDetailed, UserLite } from './records/user'

interface NoteEvents {
  note: Note
}

/** News of the signed-in account. */
export interface MainEvents {
  meUpdated: Partial<OwnAccount>
  registryUpdated: { scope: string[], key: string, value: unknown }
  myTokenRegenerated: undefined
  notification: Notification
  unreadNotification: Notification
  /** ids */
  readNotifications: string[]
  readAllNotifications: undefined
  mention: Note
  /** the note's id, as in `unreadSpecifiedNote` */
  unreadMention: string
  readAllUnreadMentions: undefined
  unreadSpecifiedNote: string
  readAllUnreadSpecifiedNotes: undefined
  unreadMessagingMessage: unknown
  readAllMessagingMessages: undefined
  unreadAntenna: unknown
  readAllAntennas: undefined
  unreadChannel: string
  readAllChannels: undefined
  readAllAnnouncements: undefined
  /** beside `fileCreated` of the channel `drive` */
  driveFileCreated: DriveFile
  /** the other person */
  follow: UserDetailed
  unfollow: UserDetailed
  urlUploadFinished: { marker: string | null, file: DriveFile }
}

export interface DriveEvents {
  fileCreated: DriveFile
  fileUpdated: DriveFile
  /** an id, as in `folderDeleted` */
  fileDeleted: string
  folderCreated: DriveFolder
  folderUpdated: DriveFolder
  folderDeleted: string
}

/** Numbers of jobs. */
export interface QueueSample {
  activeSincePrevTick: number
  active: number
  waiting: number
  delayed: number
}
export type QueueStats = Record<'deliver' | 'inbox', QueueSample>

export interface ServerStats {
  /** the part in use, 0 to 1 */
  cpu: number
  /** in bytes, as all that follows */
  mem: { active: number }
  net: { rx: number, tx: number }
}

/** A channel of figures, and their past for whoever asks. */
interface FigureChannel<T> {
  events: { stats: T, /** newest first */ statsLog: T[] }
  messages: { requestLog: { id: string, length?: number } }
}

/**
 * The stream's channels: `params` go along when one is opened, `events` come back from the server,
 * `messages` are what the client sends on it.
 */
export interface StreamChannels {
  main: { events: MainEvents }
  drive: { events: DriveEvents }
  homeTimeline: { events: NoteEvents }
  localTimeline: { events: NoteEvents }
  recommendedTimeline: { events: NoteEvents }
  hybridTimeline: { events: NoteEvents }
  globalTimeline: { events: NoteEvents }
  antenna: { params: { antennaId: string }, events: NoteEvents }
  channel: { params: { channelId: string }, events: NoteEvents }
  userList: { params: { listId: string }, events: NoteEvents & { userAdded: UserLite, userRemoved: UserLite } }
  /** with one person, by their id, or with a group */
  messaging: {
    params: { otherparty?: string, group?: string }
    events: {
      message: MessagingMessage
      /** ids of messages that the other person has read */
      read: string | string[]
      deleted: string
      typers: UserLite[]
      reaction: MessageReaction
      reactionRemoved: MessageReaction
    }
    messages: { typing: { partner?: string, group?: string } }
  }
  /** how the instance keeps up with other servers */
  queueStats: FigureChannel<QueueStats>
  /** how busy the server is */
  serverStats: FigureChannel<ServerStats>
  /** of somebody who is live */
  streamChat: { params: { streamId: string }, events: { message: StreamChatMessage, deleted: { messageId: string } } }
  streamViewers: { params: { streamId: string }, events: { viewerUpdate: { viewers: number } } }
  nowPlayingStream: { params: { userId: string }, events: { song: NowPlayingSong | null } }
}
export type ChannelName = keyof StreamChannels
export type ChannelParams<C extends ChannelName> = StreamChannels[C] extends { params: infer P } ? P : undefined
export type ChannelEvents<C extends ChannelName> = StreamChannels[C]['events']
export type ChannelMessages<C extends ChannelName> = StreamChannels[C] extends { messages: infer M } ? M : Record<never, never>

/** What happens to a note that the client has subscribed to. */
export type NoteUpdate = { id: string } & (
  | { type: 'reacted', body: { reaction: string, emoji?: TextEmoji, userId: string } }
  | { type: 'unreacted', body: { reaction: string, userId: string } }
  | { type: 'pollVoted', body: { choice: number, userId: string } }
  | { type: 'deleted', body?: { deletedAt?: string } }
)

/** Frames without a channel, from the server. */
export interface StreamEvents {
  noteUpdated: NoteUpdate
}
