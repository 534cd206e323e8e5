/*
 * Types the calls that report how the server is doing: its hardware, software, tables, delayed
 * jobs and the number of people online. No endpoint here takes parameters, and the two queue lists
 * answer with pairs instead of objects.
 */
import type { None } from './paging'

/** How the server itself is doing. */
export interface MonitoringEndpoints {
  /** sizes in bytes */
  'server-info': {
    params: None
    /**
     * Free disk space isn't a field of its own: with a `total` of 100 and `used` of 60, it is 40.
     */
    result: { cpu: { cores: number, model: string }, mem: { total: number }, fs: { total: number, used: number } }
  }
  'get-online-users-count': { params: None, result: { count: number } }
  'admin/server-info': { params: None, result: { node: string, psql: string, redis: string } }
  /** by table */
  'admin/get-table-stats': { params: None, result: Record<string, { count: number, size: number }> }
  'admin/queue/deliver-delayed': { params: None, result: [host: string, jobs: number][] }
  'admin/queue/inbox-delayed': { params: None, result: [host: string, jobs: number][] }
}
