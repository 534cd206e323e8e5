/*
 * Builds the client's table of preferences and hands it to one `PreferenceStore`, named 'base', as
 * soon as the module is loaded. Three small helpers turn a default and some optional traits into a
 * definition, and the helper chosen for an entry decides its `where`. The interfaces above the
 * table give the shape of the records that some entries hold, such as widgets, status bars and the
 * choice of timeline. A new preference is one more line in the table, with its type written out.
 */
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
  /**
   * The values are `unknown`, so whoever reads one has to check its type first.
   */
  data: Record<string, unknown>
}

/** One status bar: a thin band above the page. */
export interface StatusbarEntry {
  id: string
  /**
   * Required, though it may be null: a bar without a kind has to say so.
   */
  type: null | 'rss' | 'federation' | 'userList'
  name?: string
  black?: boolean
  size?: 'verySmall' | 'small' | 'medium' | 'large' | 'veryLarge'
  /**
   * One flat record for every kind of bar. The compiler doesn't tie a field to a `type`, so it
   * accepts a `userListId` on an 'rss' bar, and code that reads a field has to reckon with its
   * absence.
   */
  props: {
    url?: string
    shuffle?: boolean
    refreshIntervalSec?: number
    display?: string
    marqueeDuration?: number
    marqueeReverse?: boolean
    colored?: boolean
    /**
     * Three cases to handle: an id, null, and no field at all.
     */
    userListId?: string | null
  }
}

/** What the home page's timeline shows; `arg` names the list, antenna or channel. */
export interface TimelineChoice {
  /**
   * A plain string, not a union: the compiler won't notice a misspelt name here.
   */
  src: string
  /**
   * Null in the default choice, 'social'. Being `unknown`, it has to be narrowed before it's used
   * as an id.
   */
  arg: unknown
}

/**
 * What a definition may say besides its place and its default. Leaving those two out keeps the
 * traits, which are spread last in the helpers, from replacing them.
 */
type Traits = Omit<PreferenceDefinition, 'where' | 'default'>

/**
 * Traits that aren't given are absent from the result, not false: `account<string | null>(null)`
 * gives `{ where: 'account', default: null }`, since spreading undefined adds nothing.
 */
const account = <T>(byDefault: T, traits?: Traits): PreferenceDefinition<T> => ({ where: 'account', default: byDefault, ...traits })
/**
 * With traits, the entry `tl` becomes `{ where: 'deviceAccount', default: { src: 'social', arg:
 * null }, isBackedUp: true, isOfWindow: true }`.
 */
const deviceAccount = <T>(byDefault: T, traits?: Traits): PreferenceDefinition<T> => ({ where: 'deviceAccount', default: byDefault, ...traits })
const device = <T>(byDefault: T, traits?: Traits): PreferenceDefinition<T> => ({ where: 'device', default: byDefault, ...traits })

/**
 * The type arguments are needed: from 'public' alone `T` would be inferred as any string, and from
 * null as nothing but null. An entry's place follows from its helper and not from its neighbours:
 * `showAdminUpdates` stands among the device's entries but is the account's, and
 * `enablePullToRefresh` is a `deviceAccount` one. Traits are given entry by entry too, so
 * `darkMode` has none while the entries around it do.
 */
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
  showAds: account<boolean>(true, { isBackedUp: true, needsReload: true }),
  menu: deviceAccount<string[]>(['notifications', 'followRequests', 'messaging', 'explore', 'favorites', 'channels', 'search'], { isBackedUp: true, needsReload: true }),
  visibility: deviceAccount<NoteVisibility>('public', { isBackedUp: true }),
  localOnly: deviceAccount<boolean>(false, { isBackedUp: true }),
  statusbars: deviceAccount<StatusbarEntry[]>([], { isBackedUp: true }),
  widgets: deviceAccount<WidgetInstance[]>([], { isBackedUp: true }),
  tl: deviceAccount<TimelineChoice>({ src: 'social', arg: null }, { isBackedUp: true, isOfWindow: true }),
  overridedDeviceKind: device<null | 'smartphone' | 'tablet' | 'desktop'>(null, { isBackedUp: true, needsReload: true }),
  serverDisconnectedBehavior: device<'reload' | 'dialog' | 'quiet' | 'nothing'>('reload', { isBackedUp: true }),
  seperateRenoteQuote: device<boolean>(false, { isBackedUp: true, needsReload: true }),
  nsfw: device<'respect' | 'force' | 'ignore'>('respect', { isBackedUp: true }),
  animation: device<boolean>(true, { isBackedUp: true }),
  animatedOfm: device<boolean>(true, { isBackedUp: true }),
  loadRawImages: device<boolean>(false, { isBackedUp: true }),
  imageNewTab: device<boolean>(false, { isBackedUp: true }),
  disableShowingAnimatedImages: device<boolean>(false, { isBackedUp: true }),
  disablePagesScript: device<boolean>(false, { isBackedUp: true }),
  useOsNativeEmojis: device<boolean>(false, { isBackedUp: true }),
  disableDrawer: device<boolean>(false, { isBackedUp: true }),
  useBlurEffectForModal: device<boolean>(true, { isBackedUp: true }),
  useBlurEffect: device<boolean>(true, { isBackedUp: true }),
  showFixedPostForm: device<boolean>(false, { isBackedUp: true }),
  enableInfiniteScroll: device<boolean>(true, { isBackedUp: true, needsReload: true }),
  useReactionPickerForContextMenu: device<boolean>(false, { isBackedUp: true }),
  showGapBetweenNotesInTimeline: device<boolean>(true, { isBackedUp: true, needsReload: true }),
  darkMode: device<boolean>(true),
  instanceTicker: device<'always' | 'remote' | 'none'>('remote', { isBackedUp: true, needsReload: true }),
  reactionPickerSize: device<number>(3, { isBackedUp: true }),
  reactionPickerWidth: device<number>(3, { isBackedUp: true }),
  reactionPickerHeight: device<number>(3, { isBackedUp: true }),
  reactionPickerUseDrawerForMobile: device<boolean>(true, { isBackedUp: true }),
  recentlyUsedEmojis: device<string[]>([]),
  recentlyUsedUsers: device<string[]>([]),
  defaultSideView: device<boolean>(false, { isBackedUp: true }),
  menuDisplay: device<'sideFull' | 'sideIcon' | 'top'>('sideFull', { isBackedUp: true, needsReload: true }),
  reportError: device<boolean>(true, { isBackedUp: true }),
  squareAvatars: device<boolean>(false, { isBackedUp: true, needsReload: true }),
  postFormWithHashtags: device<boolean>(false),
  postFormHashtags: device<string>(''),
  themeInitial: device<boolean>(true),
  numberOfPageCache: device<number>(5, { isBackedUp: true }),
  enterSendsMessage: device<boolean>(true, { isBackedUp: true }),
  showUpdates: device<boolean>(false, { isBackedUp: true, needsReload: true }),
  swipeOnDesktop: device<boolean>(false, { isBackedUp: true, needsReload: true }),
  showAdminUpdates: account<boolean>(false, { isBackedUp: true, needsReload: true }),
  enablePullToRefresh: deviceAccount<boolean>(true),
  pullToRefreshThreshold: device<number>(150),
  woozyMode: device<boolean>(false),
  pushReg: device<boolean>(false),
  renderProfileCSS: device<boolean>(true, { isBackedUp: true }),
})
