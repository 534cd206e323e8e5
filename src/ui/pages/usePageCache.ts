import type { Component } from 'vue'
import { computed, shallowReactive } from 'vue'
import { hasUnsaved } from '@/core/drafts/unsaved'
import { $store } from '@/core/stores/preferences'
import PageFrame from './PageFrame.vue'

let lastName = 0

/**
 * Which pages `KeepAlive` keeps. By itself it would drop the oldest: here those go first in which nothing is unsaved,
 * and the others stay. It tells components by their names, so each page gets a frame of its own.
 */
export function usePageCache() {
  /** by page, the latest last */
  const frames = shallowReactive(new Map<string, Component>())

  return {
    frames,
    names: computed(() => [...frames.values()].map(({ name }) => name!)),
    /** For a page that is about to be shown. */
    keep(page: string): void {
      const frame = frames.get(page) ?? { ...PageFrame, name: `page${++lastName}` }
      frames.delete(page)
      const surplus = Math.max(0, frames.size + 1 - $store.state.numberOfPageCache)
      const droppable = surplus ? [...frames].filter(([, frame]) => !hasUnsaved(frame)) : []
      droppable.slice(0, surplus).forEach(([page]) => frames.delete(page))
      frames.set(page, frame)
    },
  }
}
