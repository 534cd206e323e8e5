import type { RouteDefinition } from './Router'
import EmptyPage from './EmptyPage.vue'
import { unwritten } from './notFound'

/** The pages beside the admin menu, which marks the entry of the same name. */
export const adminRoutes: RouteDefinition[] = [
  { path: '/overview', name: 'overview', component: unwritten },
  { path: '/users', name: 'users', component: unwritten },
  { path: '/emojis', name: 'emojis', component: unwritten },
  { path: '/decos', name: 'decos', component: unwritten },
  { path: '/federation', name: 'federation', component: unwritten },
  { path: '/queue', name: 'queue', component: unwritten },
  { path: '/files', name: 'files', component: unwritten },
  { path: '/announcements', name: 'announcements', component: unwritten },
  { path: '/ads', name: 'ads', component: unwritten },
  { path: '/database', name: 'database', component: unwritten },
  { path: '/abuses', name: 'abuses', component: unwritten },
  { path: '/settings', name: 'settings', component: unwritten },
  { path: '/email-settings', name: 'email-settings', component: unwritten },
  { path: '/mass-email', name: 'mass-email', component: unwritten },
  { path: '/object-storage', name: 'object-storage', component: unwritten },
  { path: '/security', name: 'security', component: unwritten },
  { path: '/relays', name: 'relays', component: unwritten },
  { path: '/integrations', name: 'integrations', component: unwritten },
  { path: '/instance-block', name: 'instance-block', component: unwritten },
  { path: '/proxy-account', name: 'proxy-account', component: unwritten },
  { path: '/other-settings', name: 'other-settings', component: unwritten },
  { path: '/', component: EmptyPage },
]
