/*
 * Maps the name of a timeline to what is needed to fill it: an endpoint with its parameters for
 * the pages, and a function that opens stream channels for what is new. `timelineSource` only
 * describes; nothing is requested, and no channel is opened until its `connect` is called with
 * listeners. `timelinePages` then turns the endpoint and parameters into options for a paged list.
 */
import type { Note } from '@/core/api/records/note'
import type { Connection } from '@/core/stream/Connection'
import type { PaginationOptions } from '@/ui/lists/pagination'
import { appStream } from '@/core/stream/appStream'

export type TimelineSource = 'home' | 'local' | 'recommended' | 'social' | 'global' | 'explore' | 'featured'
  | 'mentions' | 'directs' | 'list' | 'antenna' | 'channel'

export type TimelineEndpoint = 'notes/timeline' | 'notes/local-timeline' | 'notes/recommended-timeline'
  | 'pruffs/recommended-timeline' | 'notes/global-timeline' | 'notes/featured' | 'notes/mentions'
  | 'notes/user-list-timeline' | 'antennas/notes' | 'channels/timeline'

/**
 * Only the id that matches the source is read: `list`, `antenna` and `channel` each need theirs,
 * the others none.
 */
export interface TimelineIds {
  list?: string
  antenna?: string
  channel?: string
}

export interface TimelineListeners {
  note: (note: Note) => void
  /** the people whose notes belong to it have changed */
  members: () => void
}

interface Source {
  endpoint: TimelineEndpoint
  params?: PaginationOptions<TimelineEndpoint>['params']
  /** Opens the channels that tell of new notes; whoever opens them disposes of them. */
  connect?: (listeners: TimelineListeners) => Connection<any>[]
}

type NoteChannel = 'homeTimeline' | 'localTimeline' | 'recommendedTimeline' | 'hybridTimeline' | 'globalTimeline'

/**
 * For sources whose channel has nothing but notes to listen to. The cast gives the union of
 * channels one type, so that a single `on` call fits them all.
 */
function notesOf(channel: NoteChannel): Source['connect'] {
  return ({ note }) => [(appStream.useChannel(channel) as Connection<'homeTimeline'>).on('note', note)]
}

/** Where each timeline comes from: an endpoint for its pages, and a channel for what is new. */
export function timelineSource(source: TimelineSource, ids: TimelineIds): Source {
  switch (source) {
    case 'home':
      return {
        endpoint: 'notes/timeline',
        // Two connections come back here, and both have to be disposed of. The second brings no
        // notes: it tells when somebody is followed or unfollowed, which changes whose notes
        // belong here.
        connect: ({ note, members }) => [
          appStream.useChannel('homeTimeline').on('note', note),
          appStream.useChannel('main').on('follow', members).on('unfollow', members),
        ],
      }
    case 'local':
      return { endpoint: 'notes/local-timeline', connect: notesOf('localTimeline') }
    case 'recommended':
      return { endpoint: 'notes/recommended-timeline', connect: notesOf('recommendedTimeline') }
    case 'social':
      return { endpoint: 'pruffs/recommended-timeline', connect: notesOf('hybridTimeline') }
    case 'global':
      return { endpoint: 'notes/global-timeline', connect: notesOf('globalTimeline') }
    // Both names lead to the same endpoint, and without `connect` nothing new arrives by itself.
    case 'explore':
    case 'featured':
      return { endpoint: 'notes/featured' }
    case 'mentions':
      return {
        endpoint: 'notes/mentions',
        connect: ({ note }) => [appStream.useChannel('main').on('mention', note)],
      }
    case 'directs':
      return {
        endpoint: 'notes/mentions',
        params: { visibility: 'specified' },
        // The `main` channel reports mentions of any visibility, so the condition that `params`
        // puts to the endpoint has to be repeated here. Without it, public mentions would show up
        // among the direct notes.
        connect: ({ note }) => [appStream.useChannel('main').on('mention', (mention) => {
          if (mention.visibility === 'specified')
            note(mention)
        })],
      }
    case 'list':
      return {
        endpoint: 'notes/user-list-timeline',
        params: { listId: ids.list! },
        // One connection carries all three events, as the calls are chained on it.
        connect: ({ note, members }) => [
          appStream.useChannel('userList', { listId: ids.list! })
            .on('note', note)
            .on('userAdded', members)
            .on('userRemoved', members),
        ],
      }
    case 'antenna':
      return {
        endpoint: 'antennas/notes',
        params: { antennaId: ids.antenna! },
        connect: ({ note }) => [appStream.useChannel('antenna', { antennaId: ids.antenna! }).on('note', note)],
      }
    case 'channel':
      return {
        endpoint: 'channels/timeline',
        params: { channelId: ids.channel! },
        connect: ({ note }) => [appStream.useChannel('channel', { channelId: ids.channel! }).on('note', note)],
      }
  }
}

/** What a timeline shows first, and how it goes on. */
export function timelinePages({ endpoint, params }: Pick<Source, 'endpoint' | 'params'>, untilDate?: number): PaginationOptions<TimelineEndpoint> {
  // Compared with undefined, so that a date of 0 still counts. For direct notes and an `untilDate`
  // of 5000 the parameters become `{ visibility: 'specified', untilDate: 5000 }`; a source without
  // parameters gets the date alone.
  return {
    endpoint,
    limit: 10,
    params: untilDate === undefined ? params : { ...params as object, untilDate },
  }
}
