import type { NamedTimeline } from './timelines'
import type { Antenna, UserList } from '@/core/api/records/collections'
import type { MenuItem } from '@/core/popups/menuItem'
import { apiRequest } from '@/core/api/request'
import { i18n } from '@/locales/i18n'
import { timelines } from './timelines'

type Choosable = NamedTimeline | 'antenna' | 'list'

/** A timeline that people can choose: one of the instance's, or an antenna or list of their own with its record. */
export interface TimelineChoice {
  src: Choosable
  title: string
  icon?: string
  record?: Antenna | UserList
}

/** What there is to choose from one source. */
export async function timelineChoices(src: Choosable): Promise<TimelineChoice[]> {
  const { icon } = timelines[src]
  if (src !== 'antenna' && src !== 'list')
    return [{ src, title: i18n.ts._timelines[src], icon }]
  const records = await apiRequest(src === 'antenna' ? 'antennas/list' : 'users/lists/list')
  return records.map(record => ({ src, title: record.name, icon, record }))
}

/** The entries of a menu of timelines, those of one's own behind dividers. */
export async function timelineMenu(sources: readonly Choosable[], entry: (choice: TimelineChoice) => MenuItem): Promise<MenuItem[]> {
  const groups = await Promise.all(sources.map(timelineChoices))
  return groups.flatMap((choices, index) => {
    const isApart = index > 0 && choices[0]?.record
    return [...isApart ? [null] : [], ...choices.map(entry)]
  })
}
