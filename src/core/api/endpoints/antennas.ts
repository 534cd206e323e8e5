/*
 * Types the requests that list, show, change and delete antennas, with the settings derived from
 * the `Antenna` record.
 */
import type { Antenna } from '../records/collections'
import type { None, Paging } from './paging'

/** What people decide about an antenna. */
export type AntennaSettings = Omit<Antenna, 'id' | 'hasUnreadNote'>

/**
 * An update takes the same whole settings as a creation, not just what changed. Neither answers
 * with the antenna.
 */
export interface AntennaEndpoints {
  'antennas/list': { params: None | Paging, result: Antenna[] }
  'antennas/show': { params: { antennaId: string }, result: Antenna }
  'antennas/create': { params: AntennaSettings, result: void }
  'antennas/update': { params: { antennaId: string } & AntennaSettings, result: void }
  'antennas/delete': { params: { antennaId: string }, result: void }
  'antennas/mark-read': { params: { antennaId: string }, result: true }
}
