import type { Section } from '@/ui/pages/sections'
import { i18n } from '@/locales/i18n'
import { lazyPage } from '@/ui/pages/lazyPage'

/** Pages `ofOther` have no entry in the menu: the page "Other" ends with links to them. */
export type SettingsGroup = 'basicSettings' | 'clientSettings' | 'otherSettings' | 'backups' | 'ofOther'

/** Every page of the settings. */
export const settingsSections: Section<SettingsGroup>[] = [
  { path: '/profile', name: 'profile', title: () => i18n.ts.profile, icon: 'ph-user-bold', group: 'basicSettings', page: lazyPage(() => import('./pages/ProfilePage.vue')) },
  { path: '/privacy', name: 'privacy', title: () => i18n.ts.privacy, icon: 'ph-lock-open-bold', group: 'basicSettings', page: lazyPage(() => import('./pages/PrivacyPage.vue')) },
  { path: '/reaction', name: 'reaction', title: () => i18n.ts.reaction, icon: 'ph-smiley-bold', group: 'basicSettings', page: lazyPage(() => import('./pages/ReactionPage.vue')) },
  { path: '/drive', name: 'drive', title: () => i18n.ts.drive, icon: 'ph-cloud-bold', group: 'basicSettings', page: lazyPage(() => import('./pages/DriveSettingsPage.vue')) },
  { path: '/notifications', name: 'notifications', title: () => i18n.ts.notifications, icon: 'ph-bell-bold', group: 'basicSettings', page: lazyPage(() => import('./pages/NotificationSettingsPage.vue')) },
  { path: '/email', name: 'email', title: () => i18n.ts.email, icon: 'ph-envelope-simple-open-bold', group: 'basicSettings', page: lazyPage(() => import('./pages/EmailPage.vue')) },
  { path: '/integration', name: 'integration', title: () => i18n.ts.integration, icon: 'ph-share-network-bold', group: 'basicSettings', page: lazyPage(() => import('./pages/IntegrationPage.vue')) },
  { path: '/security', name: 'security', title: () => i18n.ts.security, icon: 'ph-lock-bold', group: 'basicSettings', page: lazyPage(() => import('./pages/SecurityPage.vue')) },

  { path: '/general', name: 'general', title: () => i18n.ts.general, icon: 'ph-gear-six-bold', group: 'clientSettings', page: lazyPage(() => import('./pages/GeneralPage.vue')) },
  { path: '/theme', name: 'theme', title: () => i18n.ts.theme, icon: 'ph-palette-bold', group: 'clientSettings', page: lazyPage(() => import('@/themes/pages/ThemePage.vue')) },
  { path: '/navbar', name: 'navbar', title: () => i18n.ts.navbar, icon: 'ph-list-bold', group: 'clientSettings', page: lazyPage(() => import('./pages/NavbarPage.vue')) },
  { path: '/app-icon', name: 'app-icon', title: () => i18n.ts.appIcon, icon: 'ph-device-mobile-bold', group: 'clientSettings', page: lazyPage(() => import('./pages/AppIconPage.vue')) },

  { path: '/live', name: 'live', title: () => i18n.ts._stream.streamSettings, icon: 'ph-broadcast-bold', group: 'otherSettings', to: '/golive', text: () => i18n.ts.liveSettings, page: lazyPage(() => import('@/live/pages/StreamSettingsPage.vue')) },
  { path: '/block-list', name: 'block-list', title: () => i18n.ts.blockedUsers, icon: 'ph-prohibit-bold', group: 'otherSettings', page: lazyPage(() => import('./pages/BlockListPage.vue')) },
  { path: '/mute-list', name: 'mute-list', title: () => i18n.ts.mutedUsers, icon: 'ph-speaker-x-bold', group: 'otherSettings', page: lazyPage(() => import('./pages/MuteListPage.vue')) },
  { path: '/word-mute', name: 'word-mute', title: () => i18n.ts.wordMute, icon: 'ph-speaker-x-bold', group: 'otherSettings', page: lazyPage(() => import('./pages/WordMutePage.vue')) },
  { path: '/api', name: 'api', title: () => 'API', icon: 'ph-key-bold', group: 'otherSettings', page: lazyPage(() => import('@/apps/pages/ApiPage.vue')) },
  { path: '/authorized-apps', name: 'authorized-apps', title: () => i18n.ts.authorizedApps, icon: 'ph-plug-bold', group: 'otherSettings', page: lazyPage(() => import('@/apps/pages/AuthorizedAppsPage.vue')) },
  { path: '/webhook', name: 'webhook', title: () => 'Webhook', icon: 'ph-lightning-bold', group: 'otherSettings', page: lazyPage(() => import('./pages/WebhooksPage.vue')) },
  { path: '/other', name: 'other', title: () => i18n.ts.other, icon: 'ph-dots-three-outline-bold', group: 'otherSettings', page: lazyPage(() => import('./pages/OtherPage.vue')) },

  { path: '/preferences-backups', name: 'preferences-backups', title: () => i18n.ts.preferencesBackups, icon: 'ph-floppy-disk-bold', group: 'backups', page: lazyPage(() => import('./pages/BackupsPage.vue')) },

  { path: '/sounds', name: 'sounds', title: () => i18n.ts.sounds, icon: 'ph-speaker-high-bold', group: 'ofOther', page: lazyPage(() => import('./pages/SoundsPage.vue')) },
  { path: '/statusbar', name: 'statusbar', title: () => i18n.ts.statusbar, icon: 'ph-list-bullets-bold', group: 'ofOther', page: lazyPage(() => import('./pages/StatusbarPage.vue')) },
  { path: '/import-export', name: 'import-export', title: () => i18n.ts.importAndExport, icon: 'ph-package-bold', group: 'ofOther', page: lazyPage(() => import('./pages/ImportExportPage.vue')) },
  { path: '/instance-mute', name: 'instance-mute', title: () => i18n.ts.instanceMute, icon: 'ph-speaker-none-bold', group: 'ofOther', page: lazyPage(() => import('./pages/InstanceMutePage.vue')) },
  { path: '/mute-block', name: 'mute-block', title: () => i18n.ts.muteAndBlock, icon: 'ph-prohibit-bold', group: 'ofOther', page: lazyPage(() => import('./pages/MuteBlockPage.vue')) },
  { path: '/plugin', name: 'plugin', title: () => i18n.ts.plugins, icon: 'ph-plug-bold', group: 'ofOther', page: lazyPage(() => import('@/plugins/pages/PluginPage.vue')) },

  // These are reached from other pages.
  { path: '/css-editor', name: 'css-edit', title: () => i18n.ts.profileCustomization, icon: 'ph-pencil-bold', page: lazyPage(() => import('./pages/ProfileStylePage.vue')) },
  { path: '/decorations', name: 'decorations', title: () => i18n.ts.avatarDecorations, icon: 'ph-sparkle-bold', page: lazyPage(() => import('./pages/DecorationsPage.vue')) },
  { path: '/theme/install', name: 'theme', title: () => i18n.ts._theme.install, icon: 'ph-download-simple-bold', page: lazyPage(() => import('@/themes/pages/ThemeInstallPage.vue')) },
  { path: '/theme/manage', name: 'theme', title: () => i18n.ts._theme.manage, icon: 'ph-folder-notch-open-bold', page: lazyPage(() => import('@/themes/pages/ThemeManagePage.vue')) },
  { path: '/custom-css', name: 'custom-css', title: () => i18n.ts.customCss, icon: 'ph-code-bold', page: lazyPage(() => import('./pages/CustomCssPage.vue')) },
  { path: '/account-info', name: 'account-info', title: () => i18n.ts.accountInfo, icon: 'ph-info-bold', page: lazyPage(() => import('./pages/AccountInfoPage.vue')) },
  { path: '/plugin/install', name: 'plugin', title: () => i18n.ts._plugin.install, icon: 'ph-download-simple-bold', page: lazyPage(() => import('@/plugins/pages/PluginInstallPage.vue')) },
  { path: '/apps', name: 'api', title: () => i18n.ts.installedApps, icon: 'ph-plug-bold', page: lazyPage(() => import('@/apps/pages/AppsPage.vue')) },
  { path: '/webhook/edit/:webhookId', name: 'webhook', title: () => i18n.ts._webhook.edit, icon: 'ph-lightning-bold', page: lazyPage(() => import('./pages/WebhookPage.vue')) },
  { path: '/webhook/new', name: 'webhook', title: () => i18n.ts._webhook.createNew, icon: 'ph-lightning-bold', page: lazyPage(() => import('./pages/WebhookPage.vue')) },
  { path: '/deck', name: 'deck', title: () => i18n.ts.deck, icon: 'ph-columns-bold', page: lazyPage(() => import('./pages/DeckPage.vue')) },
  { path: '/delete-account', name: 'delete-account', title: () => i18n.ts._accountDelete.accountDelete, icon: 'ph-warning-bold', page: lazyPage(() => import('./pages/DeleteAccountPage.vue')) },
  { path: '/accounts', name: 'accounts', title: () => i18n.ts.accounts, icon: 'ph-users-bold', page: lazyPage(() => import('@/auth/pages/AccountsPage.vue')) },
  { path: '/webview-ads-test', name: 'webview-ads-test', title: () => i18n.ts.webViewAdsTest, icon: 'ph-test-tube-bold', page: lazyPage(() => import('@/ads/pages/WebViewAdsTestPage.vue')) },
]
