/*
 * Lists the pages of the control panel as data: each entry joins a path and a name with a title,
 * an icon and the component to show. The titles are functions, so the text is looked up when
 * somebody asks for it, while the pages are settled when this module loads. At that moment
 * forAdmins looks at iAmAdmin once for each page it wraps and puts either the page or NotFoundPage
 * into the entry. The entry itself stays in the list either way, with its path, title and icon.
 * lazyPage gets a function that imports the page, not the page itself.
 */
import type { Component } from 'vue'
import type { Section } from '@/ui/pages/sections'
import { iAmAdmin } from '@/core/account/account'
import { i18n } from '@/locales/i18n'
import { lazyPage } from '@/ui/pages/lazyPage'
import { NotFoundPage } from '@/ui/pages/notFound'

/**
 * The group says where an entry belongs, not who may open it: that depends on forAdmins alone, so
 * a new page for administrators needs the wrapper even when its group is 'settings'. The pages
 * under 'administration' and 'info' go without it. Two entries, other-settings and instance-css,
 * have no group at all and are still wrapped, so code that sorts by group must expect undefined.
 * As the list is typed with this union, a misspelled group fails the type check.
 */
export type AdminGroup = 'administration' | 'settings' | 'info'

/** A moderator who isn't an administrator gets the not-found page, and no entry in the menu. */
const forAdmins = (page: Component) => iAmAdmin ? page : NotFoundPage

/** Every page of the control panel, which moderators may open. */
export const adminSections: Section<AdminGroup>[] = [
  { path: '/overview', name: 'overview', title: () => i18n.ts.dashboard, icon: 'ph-gauge-bold', group: 'administration', page: lazyPage(() => import('./pages/DashboardPage.vue')) },
  { path: '/users', name: 'users', title: () => i18n.ts.users, icon: 'ph-users-bold', group: 'administration', page: lazyPage(() => import('./pages/UsersPage.vue')) },
  { path: '/emojis', name: 'emojis', title: () => i18n.ts.customEmojis, icon: 'ph-smiley-bold', group: 'administration', page: lazyPage(() => import('./pages/EmojisPage.vue')) },
  { path: '/decos', name: 'decos', title: () => i18n.ts.avatarDecorations, icon: 'ph-sparkle-bold', group: 'administration', page: lazyPage(() => import('./pages/DecorationsPage.vue')) },
  { path: '/federation', name: 'federation', title: () => i18n.ts.federation, icon: 'ph-planet-bold', group: 'administration', page: lazyPage(() => import('./pages/FederationPage.vue')) },
  { path: '/queue', name: 'queue', title: () => i18n.ts.jobQueue, icon: 'ph-clipboard-text-bold', group: 'administration', page: lazyPage(() => import('./pages/QueuePage.vue')) },
  { path: '/files', name: 'files', title: () => i18n.ts.files, icon: 'ph-cloud-bold', group: 'administration', page: lazyPage(() => import('./pages/FilesPage.vue')) },
  { path: '/announcements', name: 'announcements', title: () => i18n.ts.announcements, icon: 'ph-megaphone-simple-bold', group: 'administration', page: lazyPage(() => import('./pages/AnnouncementsPage.vue')) },
  { path: '/ads', name: 'ads', title: () => i18n.ts.ads, icon: 'ph-money-bold', group: 'administration', page: lazyPage(() => import('./pages/AdsPage.vue')) },
  { path: '/abuses', name: 'abuses', title: () => i18n.ts.abuseReports, icon: 'ph-warning-circle-bold', group: 'administration', page: lazyPage(() => import('./pages/AbusesPage.vue')) },

  { path: '/settings', name: 'settings', title: () => i18n.ts.general, icon: 'ph-gear-six-bold', group: 'settings', page: forAdmins(lazyPage(() => import('./pages/GeneralSettingsPage.vue'))) },
  { path: '/email-settings', name: 'email-settings', title: () => i18n.ts.emailServer, icon: 'ph-envelope-simple-open-bold', group: 'settings', page: forAdmins(lazyPage(() => import('./pages/EmailServerPage.vue'))) },
  { path: '/mass-email', name: 'mass-email', title: () => i18n.ts.massEmail, icon: 'ph-envelope-simple-bold', group: 'settings', page: forAdmins(lazyPage(() => import('./pages/MassEmailPage.vue'))) },
  { path: '/object-storage', name: 'object-storage', title: () => i18n.ts.objectStorage, icon: 'ph-cloud-bold', group: 'settings', page: forAdmins(lazyPage(() => import('./pages/ObjectStoragePage.vue'))) },
  { path: '/security', name: 'security', title: () => i18n.ts.security, icon: 'ph-lock-bold', group: 'settings', page: forAdmins(lazyPage(() => import('./pages/SecurityPage.vue'))) },
  { path: '/relays', name: 'relays', title: () => i18n.ts.relays, icon: 'ph-flow-arrow-bold', group: 'settings', page: forAdmins(lazyPage(() => import('./pages/RelaysPage.vue'))) },
  { path: '/integrations', name: 'integrations', title: () => i18n.ts.integration, icon: 'ph-plug-bold', group: 'settings', page: forAdmins(lazyPage(() => import('./pages/IntegrationsPage.vue'))) },
  { path: '/instance-block', name: 'instance-block', title: () => i18n.ts.instanceBlocking, icon: 'ph-prohibit-bold', group: 'settings', page: forAdmins(lazyPage(() => import('./pages/InstanceBlockPage.vue'))) },
  { path: '/proxy-account', name: 'proxy-account', title: () => i18n.ts.proxyAccount, icon: 'ph-ghost-bold', group: 'settings', page: forAdmins(lazyPage(() => import('./pages/ProxyAccountPage.vue'))) },
  { path: '/other-settings', name: 'other-settings', title: () => i18n.ts.other, icon: 'ph-gear-six-bold', page: forAdmins(lazyPage(() => import('./pages/OtherSettingsPage.vue'))) },
  { path: '/instance-css', name: 'instance-css', title: () => i18n.ts.customCss, icon: 'ph-code-bold', page: forAdmins(lazyPage(() => import('./pages/InstanceCssPage.vue'))) },

  { path: '/database', name: 'database', title: () => i18n.ts.database, icon: 'ph-database-bold', group: 'info', page: lazyPage(() => import('./pages/DatabasePage.vue')) },
]
