/*
 * Maps the names of widgets to components that load on demand. One table feeds both the list of
 * offered names and the lookup by name, so a new widget needs just an entry there. The locale
 * module is imported for its types alone.
 */
import type { AsyncComponentLoader, Component } from 'vue'
import type { i18n } from '@/locales/i18n'
import { defineAsyncComponent } from 'vue'

/**
 * A name must have a text in the locale, or it doesn't compile. The table is partial, so a text
 * without a widget is allowed.
 */
export type WidgetName = keyof typeof i18n.ts._widgets

/** Every kind of widget, in the order in which they are offered. */
const widgets: Partial<Record<WidgetName, AsyncComponentLoader>> = {
  memo: () => import('./OvwMemo.vue'),
  notifications: () => import('./OvwNotifications.vue'),
  timeline: () => import('./OvwTimeline.vue'),
  calendar: () => import('./clocks/OvwCalendar.vue'),
  rss: () => import('./feeds/OvwRss.vue'),
  rssTicker: () => import('./feeds/OvwRssTicker.vue'),
  trends: () => import('./OvwTrends.vue'),
  clock: () => import('./clocks/OvwClock.vue'),
  activity: () => import('./OvwActivity.vue'),
  photos: () => import('./photos/OvwPhotos.vue'),
  digitalClock: () => import('./clocks/OvwDigitalClock.vue'),
  unixClock: () => import('./clocks/OvwUnixClock.vue'),
  federation: () => import('./federation/OvwFederation.vue'),
  instanceCloud: () => import('./federation/OvwInstanceCloud.vue'),
  postForm: () => import('./OvwPostForm.vue'),
  slideshow: () => import('./photos/OvwSlideshow.vue'),
  serverMetric: () => import('./server/OvwServerMetric.vue'),
  onlineUsers: () => import('./server/OvwOnlineUsers.vue'),
  jobQueue: () => import('./server/OvwJobQueue.vue'),
  button: () => import('./OvwButton.vue'),
  lumiscript: () => import('./OvwLumiscript.vue'),
}

/**
 * String keys keep their insertion order, so moving an entry in the table moves it in the offer.
 */
export const offeredWidgets = Object.keys(widgets) as WidgetName[]

/**
 * Built once, so that a name yields the same component each time; a new wrapper would make Vue
 * mount the widget afresh.
 */
const components = new Map(offeredWidgets.map((name): [string, Component] => [name, defineAsyncComponent(widgets[name]!)]))

/** Fetched when a widget of the kind is first shown. A stored widget may have a name that nobody knows. */
export const widgetComponent = (name: string): Component | undefined => components.get(name)
