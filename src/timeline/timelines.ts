import type { Note } from '@/core/api/records/note'
import type { Connection } from '@/core/stream/Connection'
import type { PaginationOptions } from '@/ui/lists/pagination'
import { iAmModerator } from '@/core/account/account'
import { $instance } from '@/core/instance/instanceMeta'
import { $store } from '@/core/stores/preferences'
import { appStream } from '@/core/stream/appStream'

/** Those that the instance offers to all; their titles are `i18n.ts._timelines`. */
export type NamedTimeline = 'home' | 'local' | 'recommended' | 'social' | 'global'
export type TimelineSource = NamedTimeline | 'explore' | 'featured' | 'mentions' | 'directs' | 'list' | 'antenna' | 'channel'

export type TimelineEndpoint = 'notes/timeline' | 'notes/local-timeline' | 'notes/recommended-timeline'
  | 'pruffs/recommended-timeline' | 'notes/global-timeline' | 'notes/featured' | 'notes/mentions'
  | 'notes/user-list-timeline' | 'antennas/notes' | 'channels/timeline'

/** The id that a source of this name needs. */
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

interface Timeline {
  endpoint: TimelineEndpoint
  params?: (ids: TimelineIds) => PaginationOptions<TimelineEndpoint>['params']
  /** Opens the channels that tell of new notes; whoever opens them disposes of them. */
  connect?: (listeners: TimelineListeners, ids: TimelineIds) => Connection<any>[]
  icon?: string
  /** The instance's setting that leaves it to moderators. */
  disabledBy?: 'disableLocalTimeline' | 'disableRecommendedTimeline' | 'disableGlobalTimeline'
}

type NoteChannel = 'homeTimeline' | 'localTimeline' | 'recommendedTimeline' | 'hybridTimeline' | 'globalTimeline'

function notesOf(channel: NoteChannel): Timeline['connect'] {
  return ({ note }) => [(appStream.useChannel(channel) as Connection<'homeTimeline'>).on('note', note)]
}

/** Every timeline: where it comes from, how it is marked, and who may see it. `timelineMenu` names those to choose from. */
export const timelines: Record<TimelineSource, Timeline> = {
  home: {
    icon: 'ph-house-bold ph-lg',
    endpoint: 'notes/timeline',
    connect: ({ note, members }) => [
      appStream.useChannel('homeTimeline').on('note', note),
      appStream.useChannel('main').on('follow', members).on('unfollow', members),
    ],
  },
  local: {
    icon: 'ph-users-three-bold ph-lg',
    disabledBy: 'disableLocalTimeline',
    endpoint: 'notes/local-timeline',
    connect: notesOf('localTimeline'),
  },
  recommended: {
    icon: 'ph-thumbs-up-bold ph-lg',
    disabledBy: 'disableRecommendedTimeline',
    endpoint: 'notes/recommended-timeline',
    connect: notesOf('recommendedTimeline'),
  },
  social: {
    icon: 'ph-handshake-bold ph-lg',
    disabledBy: 'disableLocalTimeline',
    endpoint: 'pruffs/recommended-timeline',
    connect: notesOf('hybridTimeline'),
  },
  global: {
    icon: 'ph-planet-bold ph-lg',
    disabledBy: 'disableGlobalTimeline',
    endpoint: 'notes/global-timeline',
    connect: notesOf('globalTimeline'),
  },
  explore: { endpoint: 'notes/featured' },
  featured: { endpoint: 'notes/featured' },
  mentions: {
    endpoint: 'notes/mentions',
    connect: ({ note }) => [appStream.useChannel('main').on('mention', note)],
  },
  directs: {
    endpoint: 'notes/mentions',
    params: () => ({ visibility: 'specified' }),
    connect: ({ note }) => [appStream.useChannel('main').on('mention', (mention) => {
      if (mention.visibility === 'specified')
        note(mention)
    })],
  },
  list: {
    icon: 'ph-list-bullets-bold ph-lg',
    endpoint: 'notes/user-list-timeline',
    params: ({ list }) => ({ listId: list! }),
    connect: ({ note, members }, { list }) => [
      appStream.useChannel('userList', { listId: list! })
        .on('note', note)
        .on('userAdded', members)
        .on('userRemoved', members),
    ],
  },
  antenna: {
    icon: 'ph-flying-saucer-bold ph-lg',
    endpoint: 'antennas/notes',
    params: ({ antenna }) => ({ antennaId: antenna! }),
    connect: ({ note }, { antenna }) => [appStream.useChannel('antenna', { antennaId: antenna! }).on('note', note)],
  },
  channel: {
    endpoint: 'channels/timeline',
    params: ({ channel }) => ({ channelId: channel! }),
    connect: ({ note }, { channel }) => [appStream.useChannel('channel', { channelId: channel! }).on('note', note)],
  },
}

/** The one that the start page shows. */
export const startTimeline = () => ($store.reactiveState.tl.value.src || 'social') as TimelineSource

/** Whether the instance keeps a timeline from whoever is signed in. */
export function isTimelineDisabled(source: TimelineSource): boolean {
  const { disabledBy } = timelines[source]
  return !iAmModerator && !!disabledBy && !!$instance[disabledBy]
}

/** What a timeline shows first, and how it goes on. */
export function timelinePages(source: TimelineSource, ids: TimelineIds = {}, untilDate?: number): PaginationOptions<TimelineEndpoint> {
  const { endpoint, params: paramsFor } = timelines[source]
  const params = paramsFor?.(ids)
  return {
    endpoint,
    limit: 10,
    params: untilDate === undefined ? params : { ...params as object, untilDate },
  }
}
