import type { Answers } from '../endpoint'
import type { MonitoringEndpoints } from '@/core/api/endpoints/monitoring'
import process from 'node:process'
import { moderator } from '../endpoint'

export const endpoints: Answers<MonitoringEndpoints> = {
  'admin/server-info': moderator({}, () => ({ node: process.version, psql: 'none', redis: 'none' })),
  'admin/get-table-stats': moderator({}, (_params, { db }) => Object.fromEntries(Object.entries(db).map(([name, table]) => {
    const records = [...table as Iterable<Record<string, unknown>>]
    const size = records.reduce((sum, { content, ...record }) => sum + JSON.stringify(record).length + (content instanceof Uint8Array ? content.length : 0), 0)
    return [name, { count: records.length, size }]
  }))),
  'admin/queue/deliver-delayed': moderator({}, (_params, { db }) => db.instances.filter(({ isNotResponding }) => isNotResponding).map(({ host }) => [host, 3])),
  'admin/queue/inbox-delayed': moderator({}, () => []),
}
