import type { AsyncComponentLoader, Component } from 'vue'
import { defineAsyncComponent } from 'vue'

/** Every kind of widget, in the order in which they are offered. */
export const widgetNames = [
  'memo',
  'notifications',
  'timeline',
  'calendar',
  'rss',
  'rssTicker',
  'trends',
  'clock',
  'activity',
  'photos',
  'digitalClock',
  'unixClock',
  'federation',
  'instanceCloud',
  'postForm',
  'slideshow',
  'serverMetric',
  'onlineUsers',
  'jobQueue',
  'button',
  'lumiscript',
] as const
export type WidgetName = typeof widgetNames[number]

const loaders: Partial<Record<string, AsyncComponentLoader>> = {
  memo: () => import('./OvwMemo.vue'),
  notifications: () => import('./OvwNotifications.vue'),
  timeline: () => import('./OvwTimeline.vue'),
  trends: () => import('./OvwTrends.vue'),
  activity: () => import('./OvwActivity.vue'),
  postForm: () => import('./OvwPostForm.vue'),
}

const components = new Map<string, Component>()

/** Fetched when a widget of the kind is first shown. A stored widget may have a name that nobody knows. */
export function widgetComponent(name: string): Component | undefined {
  const loader = Object.hasOwn(loaders, name) ? loaders[name] : undefined
  if (loader && !components.has(name))
    components.set(name, defineAsyncComponent(loader))
  return components.get(name)
}

export const offeredWidgets = widgetNames.filter(name => loaders[name])
