import type { Component } from 'vue'

/** The frame around every page: one layout is loaded, the others stay on the server. */
export async function loadLayout(): Promise<Component> {
  return (await import('@/shells/zen/ZenLayout.vue')).default
}
