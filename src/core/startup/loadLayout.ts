import type { Component } from 'vue'
import { $i } from '../account/account'

/** The frame around every page: one layout is loaded, the others stay on the server. */
export async function loadLayout(): Promise<Component> {
  if ($i || location.search === '?zen')
    return (await import('@/shells/zen/ZenLayout.vue')).default
  return (await import('@/shells/visitor/VisitorLayout.vue')).default
}
