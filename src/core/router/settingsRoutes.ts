/*
 * Maps the paths of the settings to a menu name and the component that shows each. Written pages
 * go through lazyPage, so loading this table fetches none of their code; the others share one
 * placeholder component. Names needn't be unique or equal to the path: '/theme/install',
 * '/theme/manage' and '/theme' all mark 'theme', and '/accounts' marks 'profile'. A path that
 * extends another by a segment stands before it, as '/webhook/new' before '/webhook', and '/'
 * comes last.
 */
import type { RouteDefinition } from './Router'
import { lazyPage } from './lazyPage'
import { NotFoundPage } from './notFound'

/**
 * The call only wraps the import and notes its loader for preloadPage; the import itself runs when
 * the page is first shown or preloaded. Should it fail, PageLoadError is shown in its place.
 */
const EmptyPage = lazyPage(() => import('./EmptyPage.vue'))
/**
 * This is the very component of the not-found page, not a copy, so hasFailedToLoad gives the same
 * answer for every path that uses it. To put a written page in, replace it in that one entry by a
 * lazyPage of its own; the path and name can stay.
 */
const unwritten = NotFoundPage

/** The pages beside the settings menu, which marks the entry of the same name. */
export const settingsRoutes: RouteDefinition[] = [
  { path: '/profile', name: 'profile', component: lazyPage(() => import('@/settings/pages/ProfilePage.vue')) },
  { path: '/css-editor', name: 'css-edit', component: unwritten },
  { path: '/decorations', name: 'decorations', component: unwritten },
  { path: '/privacy', name: 'privacy', component: lazyPage(() => import('@/settings/pages/PrivacyPage.vue')) },
  { path: '/reaction', name: 'reaction', component: unwritten },
  { path: '/drive', name: 'drive', component: lazyPage(() => import('@/settings/pages/DriveSettingsPage.vue')) },
  { path: '/notifications', name: 'notifications', component: unwritten },
  { path: '/email', name: 'email', component: unwritten },
  { path: '/integration', name: 'integration', component: unwritten },
  { path: '/security', name: 'security', component: unwritten },
  { path: '/general', name: 'general', component: lazyPage(() => import('@/settings/pages/GeneralPage.vue')) },
  { path: '/theme/install', name: 'theme', component: lazyPage(() => import('@/themes/pages/ThemeInstallPage.vue')) },
  { path: '/theme/manage', name: 'theme', component: lazyPage(() => import('@/themes/pages/ThemeManagePage.vue')) },
  { path: '/theme', name: 'theme', component: lazyPage(() => import('@/themes/pages/ThemePage.vue')) },
  { path: '/custom-css', name: 'custom-css', component: unwritten },
  { path: '/account-info', name: 'account-info', component: unwritten },
  { path: '/navbar', name: 'navbar', component: unwritten },
  { path: '/app-icon', name: 'app-icon', component: unwritten },
  { path: '/statusbar', name: 'statusbar', component: unwritten },
  { path: '/sounds', name: 'sounds', component: lazyPage(() => import('@/settings/pages/SoundsPage.vue')) },
  { path: '/plugin/install', name: 'plugin', component: unwritten },
  { path: '/plugin', name: 'plugin', component: unwritten },
  { path: '/import-export', name: 'import-export', component: unwritten },
  { path: '/instance-mute', name: 'instance-mute', component: unwritten },
  { path: '/mute-block', name: 'mute-block', component: unwritten },
  { path: '/block-list', name: 'block-list', component: lazyPage(() => import('@/settings/pages/BlockListPage.vue')) },
  { path: '/mute-list', name: 'mute-list', component: lazyPage(() => import('@/settings/pages/MuteListPage.vue')) },
  { path: '/word-mute', name: 'word-mute', component: lazyPage(() => import('@/settings/pages/WordMutePage.vue')) },
  { path: '/api', name: 'api', component: unwritten },
  { path: '/authorized-apps', name: 'authorized-apps', component: unwritten },
  { path: '/apps', name: 'api', component: unwritten },
  { path: '/webhook/edit/:webhookId', name: 'webhook', component: unwritten },
  { path: '/webhook/new', name: 'webhook', component: unwritten },
  { path: '/webhook', name: 'webhook', component: unwritten },
  { path: '/deck', name: 'deck', component: unwritten },
  { path: '/delete-account', name: 'delete-account', component: unwritten },
  { path: '/preferences-backups', name: 'preferences-backups', component: unwritten },
  { path: '/accounts', name: 'profile', component: unwritten },
  { path: '/other', name: 'other', component: unwritten },
  { path: '/live', name: 'live', component: unwritten },
  { path: '/webview-ads-test', name: 'webview-ads-test', component: unwritten },
  { path: '/', component: EmptyPage },
]
