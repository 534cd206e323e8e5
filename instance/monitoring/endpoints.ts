/*
 * Reports figures about the machine, the connected people, the tables and the queues, worked out
 * at the moment of asking, so nothing is stored here.
 */
import type { Answers } from '../endpoint'
import type { MonitoringEndpoints } from '@/core/api/endpoints/monitoring'
import { statfsSync } from 'node:fs'
import { cpus, totalmem } from 'node:os'
import process from 'node:process'
import { moderator, visitor } from '../endpoint'

export const endpoints: Answers<MonitoringEndpoints> = {
  'server-info': visitor({}, () => {
    // Both sizes come out in bytes: 1000 blocks of 4096 with 400 free give a total of 4096000 and
    // 2457600 used.
    const { blocks, bfree, bsize } = statfsSync('.')
    return { cpu: { cores: cpus().length, model: cpus()[0]?.model.trim() ?? '' }, mem: { total: totalmem() }, fs: { total: blocks * bsize, used: (blocks - bfree) * bsize } }
  }),
  'get-online-users-count': visitor({}, (_params, { db, stream }) => ({ count: db.people.filter(({ id }) => stream.isConnected(id)).length })),
  'admin/server-info': moderator({}, () => ({ node: process.version, psql: 'none', redis: 'none' })),
  'admin/get-table-stats': moderator({}, (_params, { db }) => Object.fromEntries(Object.entries(db.dump()).map(([name, table]) => {
    const records = table as Record<string, unknown>[]
    // Binary content is taken out before the record is written as JSON, and counted by its length:
    // { id: 'a' } with 5 bytes of content is 10 + 5 = 15.
    const size = records.reduce((sum, { content, ...record }) => sum + JSON.stringify(record).length + (content instanceof Uint8Array ? content.length : 0), 0)
    return [name, { count: records.length, size }]
  }))),
  'admin/queue/deliver-delayed': moderator({}, (_params, { db }) => db.instances.filter(({ isNotResponding }) => isNotResponding).map(({ host }) => [host, 3])),
  'admin/queue/inbox-delayed': moderator({}, () => []),
}
