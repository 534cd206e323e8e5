import type { SuperMenuItem } from './OvSuperMenu.vue'
import type { Section } from '@/core/router/sections'
import { leadsSomewhere } from '@/core/router/leadsSomewhere'

type MenuLink = SuperMenuItem & { to: string }

/** An entry of a menu, or none while its page can't be opened. */
export const menuLink = (link: MenuLink): MenuLink[] => leadsSomewhere(link.to) ? [link] : []

/** The entries that a group of sections has in the menu of their frame. */
export function sectionMenu<Group extends string>(
  frame: string,
  sections: readonly Section<Group>[],
  group: Group,
  /** the route name of the page that is shown */
  shown?: string,
): MenuLink[] {
  return sections.filter(section => section.group === group).flatMap(({ path, to = frame + path, name, title, icon }) =>
    menuLink({ to, text: title(), icon: `${icon} ph-lg`, active: name === shown }))
}
