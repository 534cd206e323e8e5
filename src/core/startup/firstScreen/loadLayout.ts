import type { Component } from 'vue'
import { $i } from '../../account/account'
import { uiShell } from '../../client'
import { loadedAhead } from './loadedAhead'

/** A layout for signed-in people, with what stands in it at the start. */
interface Home {
  Layout: Component
  HomePage: Component
}

const homes = import.meta.glob<Home>('/src/shells/*/home.ts')
const homeOf = (shell?: string) => homes[`/src/shells/${shell}/home.ts`]

export const loadHome = () => loadedAhead('home', homeOf(uiShell) ?? homeOf('universal')!)

/** The frame around every page. Only the one that is shown gets loaded. */
export async function loadLayout(): Promise<Component> {
  if (location.search === '?zen')
    return (await import('@/shells/zen/ZenLayout.vue')).default
  if ($i)
    return (await loadHome()).Layout
  return (await import('@/shells/visitor/VisitorLayout.vue')).default
}
