/** Newest first, exactly `limit` long. */
export type Series = number[]
type Of<K extends string, T = Series> = Record<K, T>
type Flow = Of<'inc' | 'dec' | 'total'>
interface Sides<T> { local: T, remote: T }

interface Span {
  span: 'day' | 'hour'
  /** up to 500; 90 when absent */
  limit?: number
}
type OfUser = Span & { userId: string }

export interface ChartEndpoints {
  'charts/federation': {
    params: Span
    result: Of<'inboxInstances' | 'deliveredInstances' | 'stalled' | 'pubActive' | 'subActive' | 'pubsub' | 'pub' | 'sub'>
  }
  'charts/ap-request': { params: Span, result: Of<'inboxReceived' | 'deliverSucceeded' | 'deliverFailed'> }
  'charts/users': { params: Span, result: Sides<Flow> }
  'charts/active-users': {
    params: Span
    result: Of<'readWrite' | 'write' | 'read' | `registered${'Within' | 'Outside'}${'Week' | 'Month' | 'Year'}`>
  }
  'charts/notes': { params: Span, result: Sides<Flow & { diffs: Of<'renote' | 'reply' | 'normal' | 'withFile'> }> }
  'charts/drive': { params: Span, result: Sides<Of<'incSize' | 'decSize' | 'incCount' | 'decCount'>> }
  'charts/instance': {
    params: Span & { host: string }
    result: Of<'users' | 'notes' | 'following' | 'followers', Flow> & {
      requests: Of<'received' | 'succeeded' | 'failed'>
      drive: Of<'incUsage' | 'decUsage' | 'totalUsage' | 'incFiles' | 'decFiles' | 'totalFiles'>
    }
  }
  'charts/user/notes': {
    params: OfUser
    result: Of<'inc' | 'dec'> & { diffs: Of<'withFile' | 'renote' | 'reply' | 'normal'> }
  }
  'charts/user/following': { params: OfUser, result: Sides<Of<'followings' | 'followers', { total: Series }>> }
  'charts/user/drive': { params: OfUser, result: Of<'incSize' | 'decSize'> }
}
