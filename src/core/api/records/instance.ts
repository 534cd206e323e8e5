/*
 * Types the settings that `AdminMeta` builds on, along with the emojis and ads that they carry.
 * They exist at compile time only, so nothing here checks an answer at run time. A `CustomEmoji`
 * fits wherever a `TextEmoji` is expected, since it only adds to it.
 */
import type { TextEmoji } from './user'

export interface CustomEmoji extends TextEmoji {
  id: string
  category: string | null
  aliases: string[]
}

export interface Ad {
  id: string
  place: string
  ratio: number
  url: string
  imageUrl: string
}

/** What the server says about itself: the answer of `meta`. */
export interface InstanceMeta {
  version: string
  name: string | null
  description: string | null
  uri: string
  iconUrl: string | null
  faviconUrl: string | null
  bannerUrl: string | null
  backgroundImageUrl: string | null
  logoImageUrl: string | null
  tosUrl: string | null
  maintainerName: string | null
  maintainerEmail: string | null
  preReleaseMode: boolean
  disableRegistration: boolean
  emailRequiredForSignup: boolean
  enableEmail: boolean
  enableHcaptcha: boolean
  hcaptchaSiteKey: string | null
  enableRecaptcha: boolean
  recaptchaSiteKey: string | null
  disableLocalTimeline: boolean
  disableRecommendedTimeline: boolean
  disableGlobalTimeline: boolean
  /**
   * Keep the small k when reading; `AdminMetaChanges` omits this key and writes `swPublicKey`
   * instead.
   */
  swPublickey: string | null
  maxNoteTextLength: number
  emojis: CustomEmoji[]
  ads: Ad[]
  /** JSON5 texts */
  defaultLightTheme: string | null
  defaultDarkTheme: string | null
  translatorAvailable: boolean
  enableTwitterIntegration: boolean
  enableDiscordIntegration: boolean
  enableGithubIntegration: boolean
  enableSpotifyIntegration: boolean
  /**
   * Written as `localDriveCapacityMb`, so this object can't be sent back unchanged.
   */
  driveCapacityPerLocalUserMb: number
}
