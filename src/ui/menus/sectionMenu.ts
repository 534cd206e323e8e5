import type { Section } from '../pages/sections'
import type { SuperMenuItem } from './OvSuperMenu.vue'
import { NotFoundPage } from '../pages/notFound'

type MenuLink = SuperMenuItem & { to: string }

/** The entries that a group of sections has in the menu of their frame, without those that somebody may not open. */
export function sectionMenu<Group extends string>(
  frame: string,
  sections: readonly Section<Group>[],
  group: Group,
  /** the route name of the page that is shown */
  shown?: string,
): MenuLink[] {
  return sections
    .filter(section => section.group === group && section.page !== NotFoundPage)
    .map(({ path, to = frame + path, name, title, text = title, icon }) => ({ to, text: text(), icon: `${icon} ph-lg`, active: name === shown }))
}
