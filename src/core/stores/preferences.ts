import type { MuteRule } from '../api/records/account'
import type { NoteVisibility } from '../api/vocabularies'
import type { PreferenceDefinition } from './PreferenceStore'
import { PreferenceStore } from './PreferenceStore'

/** One placed widget. */
export interface WidgetInstance {
  name: string
  id: string
  /** The layout's column; widgets in a deck column have none. */
  place?: null | 'left' | 'right'
  data: Record<string, unknown>
}

/** One status bar: a thin band above the page. */
export interface StatusbarEntry {
  id: string
  type: null | 'rss' | 'federation' | 'userList'
  name?: string
  black?: boolean
  size?: 'verySmall' | 'small' | 'medium' | 'large' | 'veryLarge'
  props: {
    url?: string
    shuffle?: boolean
    refreshIntervalSec?: number
    display?: string
    marqueeDuration?: number
    marqueeReverse?: boolean
    colored?: boolean
    userListId?: string | null
  }
}

/** What the home page's timeline shows; `arg` names the list, antenna or channel. */
export interface TimelineChoice {
  src: string
  arg: unknown
}

const account = <T>(byDefault: T): PreferenceDefinition<T> => ({ where: 'account', default: byDefault })
const deviceAccount = <T>(byDefault: T): PreferenceDefinition<T> => ({ where: 'deviceAccount', default: byDefault })
const device = <T>(byDefault: T): PreferenceDefinition<T> => ({ where: 'device', default: byDefault })

export const $store = new PreferenceStore('base', {
  tutorial: account<number>(0),
  onboarding: account<number>(0),
  keepCw: account<boolean>(true),
  showFullAcct: account<boolean>(false),
  rememberNoteVisibility: account<boolean>(false),
  pruffoForToggle: account<boolean>(true),
  defaultNoteVisibility: account<NoteVisibility>('public'),
  defaultNoteLocalOnly: account<boolean>(false),
  uploadFolder: account<string | null>(null),
  pastedFileName: account<string>('yyyy-MM-dd HH-mm-ss [{{number}}]'),
  keepOriginalUploading: account<boolean>(false),
  memo: account<string | null>(null),
  reactions: account<string[]>(['⭐', '\u2764\uFE0F', '😆', '🤔', '😮', '🎉', '💢', '😥', '😇', '🥴', '🍮']),
  mutedWords: account<MuteRule[]>([]),
  mutedAds: account<string[]>([]),
  showAds: account<boolean>(true),
  menu: deviceAccount<string[]>(['notifications', 'followRequests', 'messaging', 'explore', 'favorites', 'channels', 'search']),
  visibility: deviceAccount<NoteVisibility>('public'),
  localOnly: deviceAccount<boolean>(false),
  statusbars: deviceAccount<StatusbarEntry[]>([]),
  widgets: deviceAccount<WidgetInstance[]>([]),
  tl: { ...deviceAccount<TimelineChoice>({ src: 'social', arg: null }), isOfWindow: true },
  overridedDeviceKind: device<null | 'smartphone' | 'tablet' | 'desktop'>(null),
  serverDisconnectedBehavior: device<'reload' | 'dialog' | 'quiet' | 'nothing'>('reload'),
  seperateRenoteQuote: device<boolean>(false),
  nsfw: device<'respect' | 'force' | 'ignore'>('respect'),
  animation: device<boolean>(true),
  animatedOfm: device<boolean>(true),
  loadRawImages: device<boolean>(false),
  imageNewTab: device<boolean>(false),
  disableShowingAnimatedImages: device<boolean>(false),
  disablePagesScript: device<boolean>(false),
  useOsNativeEmojis: device<boolean>(false),
  disableDrawer: device<boolean>(false),
  useBlurEffectForModal: device<boolean>(true),
  useBlurEffect: device<boolean>(true),
  showFixedPostForm: device<boolean>(false),
  enableInfiniteScroll: device<boolean>(true),
  useReactionPickerForContextMenu: device<boolean>(false),
  showGapBetweenNotesInTimeline: device<boolean>(true),
  darkMode: device<boolean>(true),
  instanceTicker: device<'always' | 'remote' | 'none'>('remote'),
  reactionPickerSize: device<number>(3),
  reactionPickerWidth: device<number>(3),
  reactionPickerHeight: device<number>(3),
  reactionPickerUseDrawerForMobile: device<boolean>(true),
  recentlyUsedEmojis: device<string[]>([]),
  recentlyUsedUsers: device<string[]>([]),
  defaultSideView: device<boolean>(false),
  menuDisplay: device<'sideFull' | 'sideIcon' | 'top'>('sideFull'),
  reportError: device<boolean>(true),
  squareAvatars: device<boolean>(false),
  postFormWithHashtags: device<boolean>(false),
  postFormHashtags: device<string>(''),
  themeInitial: device<boolean>(true),
  numberOfPageCache: device<number>(5),
  enterSendsMessage: device<boolean>(true),
  showUpdates: device<boolean>(false),
  swipeOnDesktop: device<boolean>(false),
  showAdminUpdates: account<boolean>(false),
  enablePullToRefresh: deviceAccount<boolean>(true),
  pullToRefreshThreshold: device<number>(150),
  woozyMode: device<boolean>(false),
  pushReg: device<boolean>(false),
  renderProfileCSS: device<boolean>(true),
})
