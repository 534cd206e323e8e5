import { twoDigits } from '@/core/text/dateTime'
import { i18n } from '@/locales/i18n'

export interface TimeZone {
  name: string
  abbrev: string
  /** minutes east of UTC, all year round */
  offset: number
}

const zone = (name: string, abbrev: string, offset: number): TimeZone => ({ name, abbrev, offset })

/** The zones that clocks offer. */
export const timeZoneTable = [
  zone('UTC', 'UTC', 0),
  zone('Europe/Berlin', 'CET', 60),
  zone('Asia/Tokyo', 'JST', 540),
  zone('Asia/Seoul', 'KST', 540),
  zone('Asia/Shanghai', 'CST', 480),
  zone('Australia/Sydney', 'AEST', 600),
  zone('Australia/Darwin', 'ACST', 570),
  zone('Australia/Perth', 'AWST', 480),
  zone('America/New_York', 'EST', -300),
  zone('America/Mexico_City', 'CST', -360),
  zone('America/Phoenix', 'MST', -420),
  zone('America/Los_Angeles', 'PST', -480),
]

/** Zones are stored by their names in lower case; null is the device's own. */
export function timeZoneChoices() {
  return [
    ...timeZoneTable.map(({ name }) => ({ value: name.toLowerCase() as string | null, label: name })),
    { value: null, label: i18n.ts._clock.auto },
  ]
}

export const deviceOffset = () => -new Date().getTimezoneOffset()

/** What a clock shows and says about its zone. */
export function zoneOf(timezone: string | null): { abbrev: string, offset: number, offsetText: string } {
  const name = (timezone ?? Intl.DateTimeFormat().resolvedOptions().timeZone).toLowerCase()
  const entry = timeZoneTable.find(zone => zone.name.toLowerCase() === name)
  const offset = timezone === null ? deviceOffset() : entry?.offset ?? 0
  const size = Math.abs(offset)
  return {
    abbrev: entry?.abbrev ?? '?',
    offset,
    offsetText: `${offset < 0 ? '-' : '+'}${twoDigits(Math.floor(size / 60))}:${twoDigits(size % 60)}`,
  }
}

/** The time in a zone, to be read as if it were UTC. */
export const timeAt = (offset: number, now: number) => new Date(now + offset * 60_000)
