/*
 * Maps paths to page components in one list, built once when the module is evaluated. Pages are
 * given as functions around import(), which leaves it to lazyPage when to fetch their code.
 * Settings and the control panel get their child routes from section lists. Whether somebody is a
 * moderator is read while the list is built, so for others the admin paths hold the not-found page
 * until the module is evaluated anew. The pattern that takes any path has to stay last: a route
 * added below it would never be reached.
 */
import type { RouteDefinition } from '@/core/router/Router'
import { adminSections } from '@/admin/adminSections'
import { iAmModerator } from '@/core/account/account'
import { settingsSections } from '@/settings/settingsSections'
import { firstPage, lazyPage } from '@/ui/pages/lazyPage'
import { NotFoundPage } from '@/ui/pages/notFound'
import { sectionRoutes } from '@/ui/pages/sections'
import { loadHomePage } from './loadLayout'

/**
 * Serves conversations with one person and with a group. Both routes carry the name messageUI and
 * differ in their parameter: /my/messaging/:userAcct gives userAcct, /my/messaging/group/:groupId
 * gives groupId. Whoever renames one of these has to keep the page in step, since the parameter is
 * what tells the two kinds apart in the address. The list of chats at /my/messaging is another
 * page with a name of its own.
 */
const ChatPage = lazyPage(() => import('@/chat/pages/ChatPage.vue'))
/**
 * Stands behind both /pruffs/:noteId and /notes/:noteId. The parameter has the same name in both,
 * so the page needn't know which address led to it, while the route names pruff and note stay
 * distinct. Neither route sets loginRequired, so the page has to cope with visitors who have no
 * account.
 */
const NotePage = lazyPage(() => import('@/notes/pages/NotePage.vue'))
/**
 * Used for a new post and for an existing one: /gallery/new has no parameter,
 * /gallery/:postId/edit brings postId. The route for new posts stands before /gallery/:postId in
 * the list, and has to: behind it, the word new would be taken for the id of a post, and the
 * viewing page would open in place of the editor. Both editor routes require a login, the viewing
 * page doesn't.
 */
const GalleryEditorPage = lazyPage(() => import('@/gallery/pages/GalleryEditorPage.vue'))
/**
 * Has three ways in. /pages/new brings no parameter, /pages/edit/:initPageId brings an id, and the
 * view-source address brings initUser and initPageName instead. The first two require a login; the
 * last doesn't, so the editor can also be opened by a visitor and must not count on an account
 * there. Its parameters differ from username and pageName, which the route for reading the same
 * page uses.
 */
const PageEditorPage = lazyPage(() => import('@/pages/pages/PageEditorPage.vue'))
/**
 * Follows the gallery's pattern: channelId is there when a channel is edited and absent for a new
 * one. Here, too, /channels/new has to stay ahead of /channels/:channelId, or a channel with the
 * id new would be looked for. Both editor routes require a login, though reading a channel
 * doesn't.
 */
const ChannelEditorPage = lazyPage(() => import('@/channels/pages/ChannelEditorPage.vue'))
/**
 * Opens for /my/antennas/create without a parameter and for /my/antennas/:antennaId with one. The
 * order matters again, as create would otherwise pass for an id. Unlike with galleries and
 * channels, the plain address with an id leads straight to the editor; the notes that an antenna
 * has caught are at /timeline/antenna/:antennaId.
 */
const AntennaEditorPage = lazyPage(() => import('@/antennas/pages/AntennaEditorPage.vue'))

/** Every address of the app. The first match wins: a more specific pattern stands before a general one. */
export const routes: RouteDefinition[] = [
  { path: '/@:initUser/pages/:initPageName/view-source', component: PageEditorPage },
  { path: '/@:username/pages/:pageName', component: lazyPage(() => import('@/pages/pages/PageDocumentPage.vue')) },
  { path: '/@:acct/following', component: lazyPage(() => import('@/users/pages/FollowingPage.vue')) },
  { path: '/@:acct/followers', component: lazyPage(() => import('@/users/pages/FollowersPage.vue')) },
  { path: '/@:acct/live', name: 'user-live', component: lazyPage(() => import('@/live/pages/LivePage.vue')) },
  { path: '/@:acct/:page?', name: 'user', component: lazyPage(() => import('@/users/pages/UserPage.vue')) },
  { path: '/pruffs/:noteId', name: 'pruff', component: NotePage },
  { path: '/notes/:noteId', name: 'note', component: NotePage },
  { path: '/golive/', name: 'golive', component: lazyPage(() => import('@/live/pages/GoLivePage.vue')) },
  { path: '/clips/:clipId', component: lazyPage(() => import('@/clips/pages/ClipPage.vue')) },
  { path: '/user-info/:userId', component: lazyPage(() => import('@/admin/pages/UserInfoPage.vue')) },
  { path: '/instance-info/:host', component: lazyPage(() => import('@/about/pages/InstanceInfoPage.vue')) },
  { path: '/settings', name: 'settings', component: lazyPage(() => import('@/settings/pages/SettingsPage.vue')), loginRequired: true, children: sectionRoutes(settingsSections) },
  { path: '/reset-password/:token?', component: lazyPage(() => import('@/auth/pages/ResetPasswordPage.vue')) },
  { path: '/signup-complete/:code', component: lazyPage(() => import('@/auth/pages/SignupCompletePage.vue')) },
  { path: '/announcements', component: lazyPage(() => import('@/about/pages/AnnouncementsPage.vue')) },
  { path: '/about', component: lazyPage(() => import('@/about/pages/AboutPage.vue')), hash: 'initialTab' },
  { path: '/about-pruffo', component: lazyPage(() => import('@/about/pages/AboutPruffoPage.vue')) },
  { path: '/pruffstack', component: lazyPage(() => import('@/game/pages/PruffstackPage.vue')) },
  { path: '/theme-editor', component: lazyPage(() => import('@/themes/pages/ThemeEditorPage.vue')), loginRequired: true },
  { path: '/explore/tags/:tag', component: lazyPage(() => import('@/explore/pages/ExplorePage.vue')) },
  { path: '/explore', component: lazyPage(() => import('@/explore/pages/ExplorePage.vue')) },
  { path: '/onboarding/follow-suggestions', component: lazyPage(() => import('@/users/pages/OnboardingPage.vue')), loginRequired: true },
  { path: '/invite-friends', component: lazyPage(() => import('@/auth/pages/InviteFriendsPage.vue')), loginRequired: true },
  { path: '/find-friends', component: lazyPage(() => import('@/users/pages/FindFriendsPage.vue')), loginRequired: true },
  { path: '/invite/:code', component: lazyPage(() => import('@/auth/pages/InvitePage.vue')) },
  { path: '/search', component: lazyPage(() => import('@/explore/pages/SearchPage.vue')), query: { q: 'query', channel: 'channel' } },
  { path: '/authorize-follow', component: lazyPage(() => import('@/users/pages/AuthorizeFollowPage.vue')), loginRequired: true, query: { acct: 'acct' } },
  { path: '/share', component: lazyPage(() => import('@/compose/pages/SharePage.vue')), loginRequired: true, search: 'request' },
  { path: '/api-console', component: lazyPage(() => import('@/apps/pages/ApiConsolePage.vue')), loginRequired: true },
  { path: '/ofm-cheat-sheet', component: lazyPage(() => import('@/notes/pages/OfmCheatSheetPage.vue')) },
  { path: '/scratchpad', component: lazyPage(() => import('@/scripting/pages/ScratchpadPage.vue')) },
  { path: '/preview', component: lazyPage(() => import('@/themes/pages/PreviewPage.vue')) },
  { path: '/auth/:token', component: lazyPage(() => import('@/apps/pages/AuthPage.vue')) },
  { path: '/orauth/:session', component: lazyPage(() => import('@/apps/pages/OrauthPage.vue')), query: { callback: 'callback', name: 'name', icon: 'icon', permission: 'permission' } },
  { path: '/oauth/authorize', component: lazyPage(() => import('@/apps/pages/OAuthPage.vue')), query: { client_id: 'clientId', redirect_uri: 'redirectUri', response_type: 'responseType', scope: 'scope', state: 'state', code_challenge: 'codeChallenge', code_challenge_method: 'codeChallengeMethod' } },
  { path: '/tags/:tag', component: lazyPage(() => import('@/explore/pages/HashtagPage.vue')) },
  { path: '/pages/new', component: PageEditorPage, loginRequired: true },
  { path: '/pages/edit/:initPageId', component: PageEditorPage, loginRequired: true },
  { path: '/pages', component: lazyPage(() => import('@/pages/pages/PagesPage.vue')) },
  { path: '/gallery/:postId/edit', component: GalleryEditorPage, loginRequired: true },
  { path: '/gallery/new', component: GalleryEditorPage, loginRequired: true },
  { path: '/gallery/:postId', component: lazyPage(() => import('@/gallery/pages/GalleryPostPage.vue')) },
  { path: '/gallery', component: lazyPage(() => import('@/gallery/pages/GalleryPage.vue')) },
  { path: '/channels/:channelId/edit', component: ChannelEditorPage, loginRequired: true },
  { path: '/channels/new', component: ChannelEditorPage, loginRequired: true },
  { path: '/channels/:channelId', component: lazyPage(() => import('@/channels/pages/ChannelPage.vue')) },
  { path: '/channels', component: lazyPage(() => import('@/channels/pages/ChannelsPage.vue')) },
  { path: '/registry/keys/system/:path(*)?', component: lazyPage(() => import('@/settings/pages/RegistryKeysPage.vue')) },
  { path: '/registry/value/system/:path(*)?', component: lazyPage(() => import('@/settings/pages/RegistryValuePage.vue')) },
  { path: '/registry', component: lazyPage(() => import('@/settings/pages/RegistryPage.vue')) },
  { path: '/admin/file/:fileId', component: iAmModerator ? lazyPage(() => import('@/admin/pages/FilePage.vue')) : NotFoundPage },
  { path: '/admin', component: iAmModerator ? lazyPage(() => import('@/admin/pages/ControlPanelPage.vue')) : NotFoundPage, children: sectionRoutes(adminSections) },
  { path: '/my/notifications', component: lazyPage(() => import('@/notifications/pages/NotificationsPage.vue')), loginRequired: true },
  { path: '/my/favorites', component: lazyPage(() => import('@/timeline/pages/FavoritesPage.vue')), loginRequired: true },
  { path: '/my/messaging', name: 'messaging', component: lazyPage(() => import('@/chat/pages/ChatsPage.vue')), loginRequired: true },
  { path: '/my/messaging/:userAcct', name: 'messageUI', component: ChatPage, loginRequired: true },
  { path: '/my/messaging/group/:groupId', name: 'messageUI', component: ChatPage, loginRequired: true },
  { path: '/my/drive/folder/:folder', component: lazyPage(() => import('@/drive/pages/DrivePage.vue')), loginRequired: true },
  { path: '/my/drive', component: lazyPage(() => import('@/drive/pages/DrivePage.vue')), loginRequired: true },
  { path: '/my/follow-requests', component: lazyPage(() => import('@/users/pages/FollowRequestsPage.vue')), loginRequired: true },
  { path: '/my/lists/:listId', component: lazyPage(() => import('@/users/pages/ListPage.vue')), loginRequired: true },
  { path: '/my/lists', component: lazyPage(() => import('@/users/pages/ListsPage.vue')), loginRequired: true },
  { path: '/my/clips', component: lazyPage(() => import('@/clips/pages/ClipsPage.vue')), loginRequired: true },
  { path: '/my/groups', component: lazyPage(() => import('@/users/pages/GroupsPage.vue')), loginRequired: true },
  { path: '/my/groups/:groupId', component: lazyPage(() => import('@/users/pages/GroupPage.vue')), loginRequired: true },
  { path: '/my/antennas/create', component: AntennaEditorPage, loginRequired: true },
  { path: '/my/antennas/:antennaId', component: AntennaEditorPage, loginRequired: true },
  { path: '/my/antennas', component: lazyPage(() => import('@/antennas/pages/AntennasPage.vue')), loginRequired: true },
  { path: '/timeline/list/:listId', component: lazyPage(() => import('@/timeline/pages/UserListTimelinePage.vue')), loginRequired: true },
  { path: '/timeline/antenna/:antennaId', component: lazyPage(() => import('@/timeline/pages/AntennaTimelinePage.vue')), loginRequired: true },
  { path: '/', name: 'index', component: firstPage(loadHomePage), globalCacheKey: 'index' },
  { path: '/quib-creator', component: lazyPage(() => import('@/stories/pages/QuibCreatorPage.vue')), loginRequired: true },
  { path: '/:(*)', component: NotFoundPage },
]
