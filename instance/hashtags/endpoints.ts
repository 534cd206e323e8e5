/*
 * Finds out which hashtags are in use by grouping the public notes by tag at each request. Trends
 * come from a chart of notes per day for each tag, while the search sorts by the number of notes
 * alone.
 */
import type { Answers } from '../endpoint'
import type { StoredNote } from '../notes/records'
import type { World } from '../world'
import type { HashtagEndpoints } from '@/core/api/endpoints/hashtags'
import { countByTime } from '../charts/series'
import { visitor } from '../endpoint'
import { listOf, oneOf, optional, paged, text, whole } from '../parameters'

const chartLength = 12

export const endpoints: Answers<HashtagEndpoints> = {
  'hashtags/trend': visitor({ timeframe: optional(oneOf(['24h'])), limit: optional(whole), includeTypes: optional(listOf(text)) }, ({ limit = 10 }, world) => {
    const trends = [...notesByTag(world)].map(([tag, notes]) => {
      const chart = countByTime(notes.map(({ createdAt }) => createdAt), { span: 'day', limit: chartLength })
      // The first three counts are taken as the recent days, the next three as those before. With
      // 6 and 4 the score is 16 and the change 50 percent; with 2 and 0 the change is 200, which
      // avoids dividing by zero.
      const [recent, before] = [sum(chart.slice(0, 3)), sum(chart.slice(3, 6))]
      return {
        tag,
        usersCount: new Set(notes.map(({ userId }) => userId)).size,
        chart,
        trendingScore: recent * 2 + before,
        volumeChange: before ? Math.round((recent - before) / before * 100) : recent * 100,
        isHot: recent > 2,
        isRising: recent > before,
      }
    })
    // Equal scores are settled by how many different people used the tag.
    return trends.sort((a, b) => b.trendingScore - a.trendingScore || b.usersCount - a.usersCount).slice(0, limit)
  }),

  'hashtags/search': visitor({ ...paged, query: text }, ({ query, limit = 10, offset = 0 }, world) =>
    [...notesByTag(world)]
      .filter(([tag]) => tag.startsWith(query.toLowerCase()))
      .sort(([, a], [, b]) => b.length - a.length)
      .slice(offset, offset + limit)
      .map(([tag]) => tag)),
}

/**
 * A note with two tags stands under both. Notes that are deleted or not public count nowhere.
 */
function notesByTag({ db }: World): Map<string, StoredNote[]> {
  const found = new Map<string, StoredNote[]>()
  for (const note of db.notes.filter(({ visibility, deletedAt }) => visibility === 'public' && !deletedAt)) {
    for (const tag of note.tags)
      found.set(tag, [...found.get(tag) ?? [], note])
  }
  return found
}

function sum(numbers: number[]): number {
  return numbers.reduce((total, number) => total + number, 0)
}
