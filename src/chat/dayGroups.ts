import type { MessagingMessage } from '@/core/api/records/messaging'
import { dayOf } from './chatTimes'

type Messages = readonly MessagingMessage[]

interface Run {
  messages: Messages
}

/** What one person wrote at a stretch. */
export interface SenderCluster extends Run {
  isOwn: boolean
}

export interface DayGroup extends Run {
  /** its midnight */
  day: number
  clusters: SenderCluster[]
}

const longestSilence = 5 * 60_000
const silenceWithTime = 2 * 60_000

const pause = (earlier: MessagingMessage, later: MessagingMessage) => Date.parse(later.createdAt) - Date.parse(earlier.createdAt)
const isSameDay = (earlier: MessagingMessage, later: MessagingMessage) => Object.is(dayOf(earlier.createdAt), dayOf(later.createdAt))
const isSameStretch = (earlier: MessagingMessage, later: MessagingMessage) => earlier.userId === later.userId && !(pause(earlier, later) > longestSilence)

/**
 * Messages by day and sender. With the groups of before, what hasn't changed stays the same record:
 * a new message costs as much in a long conversation as in a short one.
 */
export function groupMessages(messages: Messages, myId: string | undefined, before: readonly DayGroup[] = []): DayGroup[] {
  return cut(messages, before, isSameDay, (messages, before) => ({
    messages,
    day: dayOf(messages[0]!.createdAt),
    clusters: cut(messages, before?.clusters ?? [], isSameStretch, messages => ({ messages, isOwn: messages[0]!.userId === myId })),
  }))
}

/** Whether a message of a cluster tells its time. */
export function showsTime({ messages }: SenderCluster, index: number): boolean {
  const next = messages[index + 1]
  return !next || pause(messages[index]!, next) > silenceWithTime
}

/** Cuts a list wherever two neighbours don't belong together. */
function cut<R extends Run>(
  messages: Messages,
  before: readonly R[],
  belongTogether: (earlier: MessagingMessage, later: MessagingMessage) => boolean,
  make: (messages: Messages, before?: R) => R,
): R[] {
  const known = new Map(before.map(run => [run.messages[0]!.id, run]))
  const runs: R[] = []
  for (let start = 0, end; start < messages.length; start = end) {
    const same = known.get(messages[start]!.id)
    const isSame = same?.messages.every((message, index) => message === messages[start + index])
    end = start + (isSame ? same!.messages.length : 1)
    while (end < messages.length && belongTogether(messages[end - 1]!, messages[end]!))
      end++
    runs.push(isSame && end === start + same!.messages.length ? same! : make(messages.slice(start, end), same))
  }
  return runs
}
