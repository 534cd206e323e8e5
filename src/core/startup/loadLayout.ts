import type { Component } from 'vue'
import { $i } from '../account/account'
import { loadHome } from './loadedAhead'

/** The frame around every page. Only the one that is shown gets loaded. */
export async function loadLayout(): Promise<Component> {
  if (location.search === '?zen')
    return (await import('@/shells/zen/ZenLayout.vue')).default
  if ($i)
    return (await loadHome()).UniversalLayout
  return (await import('@/shells/visitor/VisitorLayout.vue')).default
}
