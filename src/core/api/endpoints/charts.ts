/*
 * Types the statistics requests: each takes a `Span` and gives named series of numbers, nested
 * where figures are split. The shapes are put together from `Of`, `Flow` and `Sides`.
 */
import type { OfUser } from './users'

/** Newest first, exactly `limit` long. */
export type Series = number[]
/**
 * Without a second argument each name holds a series: `Of<'inc' | 'dec'>` is `{ inc: number[],
 * dec: number[] }`.
 */
type Of<K extends string, T = Series> = Record<K, T>
type Flow = Of<'inc' | 'dec' | 'total'>
/**
 * The same shape twice, so `charts/users` is read as `local.total[0]` for the newest point.
 */
interface Sides<T> { local: T, remote: T }

/** How long each point is, and how many there are. */
export interface Span {
  /**
   * 'day' with a limit of 30 gives 30 numbers in each series, one a day.
   */
  span: 'day' | 'hour'
  /** up to 500; 90 when absent */
  limit?: number
}

export interface ChartEndpoints {
  'charts/federation': {
    params: Span
    result: Of<'inboxInstances' | 'deliveredInstances' | 'stalled' | 'pubActive' | 'subActive' | 'pubsub' | 'pub' | 'sub'>
  }
  'charts/ap-request': { params: Span, result: Of<'inboxReceived' | 'deliverSucceeded' | 'deliverFailed'> }
  'charts/users': { params: Span, result: Sides<Flow> }
  'charts/active-users': {
    params: Span
    /**
     * The template multiplies out to 2 × 3 = 6 names, from `registeredWithinWeek` to
     * `registeredOutsideYear`.
     */
    result: Of<'readWrite' | 'write' | 'read' | `registered${'Within' | 'Outside'}${'Week' | 'Month' | 'Year'}`>
  }
  'charts/notes': { params: Span, result: Sides<Flow & { diffs: Of<'renote' | 'reply' | 'normal' | 'withFile'> }> }
  'charts/drive': { params: Span, result: Sides<Of<'incSize' | 'decSize' | 'incCount' | 'decCount'>> }
  'charts/instance': {
    params: Span & { host: string }
    /**
     * `Flow` replaces the plain series here: `users.total` is one, `users` isn't.
     */
    result: Of<'users' | 'notes' | 'following' | 'followers', Flow> & {
      requests: Of<'received' | 'succeeded' | 'failed'>
      drive: Of<'incUsage' | 'decUsage' | 'totalUsage' | 'incFiles' | 'decFiles' | 'totalFiles'>
    }
  }
  'charts/user/notes': {
    params: Span & OfUser
    result: Of<'inc' | 'dec'> & { diffs: Of<'withFile' | 'renote' | 'reply' | 'normal'> }
  }
  'charts/user/following': { params: Span & OfUser, result: Sides<Of<'followings' | 'followers', { total: Series }>> }
  'charts/user/drive': { params: Span & OfUser, result: Of<'incSize' | 'decSize'> }
}
