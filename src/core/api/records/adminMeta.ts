import type { InstanceMeta } from './instance'

/** All settings of an instance, as its staff sees them. Moderators who aren't administrators get no secrets. */
export interface AdminMeta extends InstanceMeta {
  /** usernames */
  pinnedUsers: string[]
  /** hosts, as in the two other lists */
  recommendedInstances: string[]
  allowedHosts: string[]
  blockedHosts: string[]
  themeColor: string | null
  /** texts and picture addresses for the splash screen */
  customMOTD: string[]
  customSplashIcons: string[]
  cacheRemoteFiles: boolean
  driveCapacityPerRemoteUserMb: number
  enableServiceWorker: boolean
  swPrivateKey: string | null
  deeplAuthKey: string | null
  deeplIsPro: boolean
  loopcrateAuthKey: string | null

  email: string | null
  smtpSecure: boolean
  smtpHost: string | null
  smtpPort: number | null
  smtpUser: string | null
  smtpPass: string | null

  useObjectStorage: boolean
  objectStorageBaseUrl: string | null
  objectStorageBucket: string | null
  objectStoragePrefix: string | null
  objectStorageEndpoint: string | null
  objectStorageRegion: string | null
  objectStoragePort: number | null
  objectStorageAccessKey: string | null
  objectStorageSecretKey: string | null
  objectStorageUseSSL: boolean
  objectStorageUseProxy: boolean
  objectStorageSetPublicRead: boolean
  objectStorageS3ForcePathStyle: boolean

  /** the address of the service that summarises links */
  previaProxy: string | null
  hcaptchaSecretKey: string | null
  recaptchaSecretKey: string | null
  sensitiveMediaDetection: 'none' | 'all' | 'local' | 'remote'
  sensitiveMediaDetectionSensitivity: 'veryLow' | 'low' | 'medium' | 'high' | 'veryHigh'
  setSensitiveFlagAutomatically: boolean
  enableSensitiveMediaDetectionForVideos: boolean
  enableIpLogging: boolean
  enableActiveEmailValidation: boolean
  secureMode: boolean
  privateMode: boolean
  proxyAccountId: string | null

  twitterConsumerKey: string | null
  twitterConsumerSecret: string | null
  githubClientId: string | null
  githubClientSecret: string | null
  discordClientId: string | null
  discordClientSecret: string | null
}

/** Three settings have another name when they are written. */
export type AdminMetaChanges = Partial<Omit<AdminMeta, 'driveCapacityPerLocalUserMb' | 'driveCapacityPerRemoteUserMb' | 'swPublickey'>> & {
  localDriveCapacityMb?: number | null
  remoteDriveCapacityMb?: number | null
  swPublicKey?: string | null
}
