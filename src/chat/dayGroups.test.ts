/*
 * Checks where a conversation is cut into days and stretches, when a message tells its time, and
 * which records outlive a second grouping. Messages are placed by their distance from one local
 * noon, so midnight lies twelve hours on.
 */
import type { MessagingMessage } from '@/core/api/records/messaging'
import { expect, it } from 'vitest'
import { groupMessages, showsTime } from './dayGroups'

const noon = new Date(2026, 2, 28, 12).getTime()
const at = (id: string, offset: number, userId = 'a') => ({ id, userId, createdAt: new Date(noon + offset).toISOString() }) as MessagingMessage
/**
 * The outer list holds days, the inner one stretches with their ids run together: `[['12']]` is
 * one stretch, `[['1', '2']]` two on one day.
 */
const shape = (messages: MessagingMessage[]) => groupMessages(messages, 'me').map(({ clusters }) => clusters.map(({ messages }) => messages.map(({ id }) => id).join('')))

const minute = 60_000
// Five minutes exactly still hold together. In the third case the first and last are 8 minutes
// apart, but each gap is only 4.
it.each([
  ['five minutes are no pause', [at('1', 0), at('2', 5 * minute)], [['12']]],
  ['a little more is one', [at('1', 0), at('2', 5 * minute + 1)], [['1', '2']]],
  ['it counts from the last message', [at('1', 0), at('2', 4 * minute), at('3', 8 * minute)], [['123']]],
  ['each sender stands apart', [at('1', 0), at('2', 1, 'b'), at('3', 2, 'me')], [['1', '2', '3']]],
  ['midnight parts everything', [at('1', 12 * 60 * minute - 1), at('2', 12 * 60 * minute)], [['1'], ['2']]],
])('%s', (_rule, messages, expected) => {
  expect(shape(messages)).toEqual(expected)
})

it('tells the time at the end of a stretch, and before a pause of more than two minutes', () => {
  const [{ clusters: [cluster] }] = groupMessages([at('1', 0), at('2', 2 * minute), at('3', 4 * minute + 1)], 'me') as any
  // The first gap is exactly two minutes, which isn't enough; the second is a millisecond more.
  // The last message has none after it.
  expect([0, 1, 2].map(index => showsTime(cluster, index))).toEqual([false, true, true])
})

it('leaves days and stretches that haven\'t changed as they are', () => {
  const day = 24 * 60 * minute
  const messages = [at('1', 0), at('2', day), at('3', day + 9 * minute), at('4', day + 9 * minute)]
  const before = groupMessages(messages, 'me')
  const after = groupMessages([at('0', -day), ...messages, at('5', day + 10 * minute)], 'me', before)
  expect(after).toHaveLength(3)
  expect(after[1]).toBe(before[0])
  expect(after[2]!.clusters[0]).toBe(before[1]!.clusters[0])
  expect(after[2]!.clusters[1]!.messages.map(({ id }) => id)).toEqual(['3', '4', '5'])
  // A copy of message 2 has equal contents but is another record, so its stretch must be made
  // anew, while that of 3 and 4 is kept.
  const reacted = groupMessages(messages.with(1, { ...messages[1]! }), 'me', before)
  expect(reacted[0]).toBe(before[0])
  expect([reacted[1]!.clusters[0] === before[1]!.clusters[0], reacted[1]!.clusters[1] === before[1]!.clusters[1]]).toEqual([false, true])
})
