import { now } from './clock'

let count = 0

/** When a record was made. */
export const timeOfId = (id: string): string => new Date(Number.parseInt(id.slice(0, 8), 36)).toISOString()

/** An id that sorts by time: eight characters for the millisecond, four that keep the order within it. */
export function newId(time = now().getTime()): string {
  count = (count + 1) % 36 ** 4
  return time.toString(36).padStart(8, '0') + count.toString(36).padStart(4, '0')
}
