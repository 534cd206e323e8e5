import type { Component } from 'vue'
import type { RouteDefinition } from '@/core/router/Router'
import EmptyPage from './EmptyPage.vue'

/** A page beside the menu of a frame, such as the settings: its route, its entry in the menu and its title come from here. */
export interface Section<Group extends string = string> {
  /** below the address of the frame */
  path: string
  /** While the page is shown, the menu marks the entries of this name. */
  name: string
  title: () => string
  icon: string
  /** The group of the menu in which it stands, in the order of the table; without one it has no entry. */
  group?: Group
  /** where the entry leads, when that's not the page itself, and what it's called then */
  to?: string
  text?: () => string
  page: Component
}

export function sectionRoutes(sections: readonly Section[]): RouteDefinition[] {
  return [
    ...sections.map(({ path, name, title, icon, page }) => ({
      path,
      name,
      component: page,
      metadata: () => ({ title: title(), icon: `${icon} ph-lg` }),
    })),
    { path: '/', component: EmptyPage },
  ]
}
