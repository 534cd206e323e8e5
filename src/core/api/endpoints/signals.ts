/**
 * Types what clients report about the use of content, through four endpoints. A single interaction
 * goes to `track-interaction`, the two kinds of signals go in arrays, and `feedback` carries an
 * explicit opinion and is the one that answers something. The vocabularies differ, so a value of
 * one can't simply be passed to another: time spent is `dwell` for an interaction, but
 * `dwell_time` for both signals.
 */
type DeviceType = 'mobile' | 'tablet' | 'desktop' | 'unknown'

export type InteractionType = 'view' | 'dwell' | 'skip' | 'reaction' | 'renote' | 'comment' | 'block'

export interface InteractionContext {
  deviceType: DeviceType
  /** the local hour */
  timeOfDay: number
  sessionId: string
  scrollPosition: number
  viewportSize: { width: number, height: number }
}

export interface UsageSignal {
  contentId: string
  signalType: 'view' | 'dwell_time' | 'reaction_positive' | 'reaction_negative' | 'reply' | 'renote'
    | 'click_profile' | 'follow' | 'unfollow' | 'scroll_past' | 'click_link'
  /**
   * The index signature lets further details through as `unknown`, while `source` and `deviceType`
   * stay required.
   */
  context: { source: string, deviceType: DeviceType, [detail: string]: unknown }
}

export interface CollectedSignal {
  type: 'note_view' | 'dwell_time' | 'scroll_depth' | 'note_reaction' | 'search_query' | 'follow_action' | 'timeline_view'
  contentId: string
  context: { sessionId: string, deviceType: DeviceType, referrer?: string, [detail: string]: unknown }
}

/** What people do with notes, told to the server so that it can rank its recommendations. Visitors tell it too. */
export interface SignalEndpoints {
  'algorithm/track-interaction': {
    params: {
      contentId: string
      interactionType: InteractionType
      reactionType?: string
      /** milliseconds */
      duration?: number
      /**
       * Either the full context or a short one; `isExploration` stands only in the short one and
       * so tells them apart.
       */
      context: InteractionContext | { isExploration: true, timestamp: string }
    }
    result: void
  }
  /** at most ten at a time */
  'algorithm/track-usage': { params: { signals: UsageSignal[] }, result: void }
  'algorithm/collect-signals': { params: { signals: CollectedSignal[] }, result: void }
  'algorithm/feedback': {
    params: { contentId: string, feedbackType: 'like' | 'dislike' | 'hide', reason: string, severity: string }
    result: { success: boolean }
  }
}
