/*
 * Puts the settings of the instance together and changes them. settingsOf lays three layers over
 * each other, and changeSettings writes to the last of them, the record 'changed', as well as to
 * the `meta` in use. withoutSecrets makes a copy for those who may not see keys and passwords.
 */
import type { Database } from '../database'
import type { World } from '../world'
import type { AdminMeta, AdminMetaChanges } from '@/core/api/records/adminMeta'
import type { InstanceMeta } from '@/core/api/records/instance'
import { instanceMeta } from '../meta/meta'

/** What only the staff sees, unless told otherwise. */
const forStaff: Omit<AdminMeta, keyof InstanceMeta> = {
  pinnedUsers: [],
  recommendedInstances: [],
  allowedHosts: [],
  blockedHosts: [],
  themeColor: null,
  customMOTD: ['Pouring the coffee', 'Feeding the otters', 'Untangling threads', 'Polishing the stars'],
  customSplashIcons: ['/favicon.ico'],
  cacheRemoteFiles: true,
  driveCapacityPerRemoteUserMb: 100,
  enableServiceWorker: false,
  swPrivateKey: null,
  deeplAuthKey: null,
  deeplIsPro: false,
  loopcrateAuthKey: null,
  email: null,
  smtpSecure: false,
  smtpHost: null,
  smtpPort: null,
  smtpUser: null,
  smtpPass: null,
  useObjectStorage: false,
  objectStorageBaseUrl: null,
  objectStorageBucket: null,
  objectStoragePrefix: null,
  objectStorageEndpoint: null,
  objectStorageRegion: null,
  objectStoragePort: null,
  objectStorageAccessKey: null,
  objectStorageSecretKey: null,
  objectStorageUseSSL: true,
  objectStorageUseProxy: true,
  objectStorageSetPublicRead: false,
  objectStorageS3ForcePathStyle: true,
  previaProxy: null,
  hcaptchaSecretKey: null,
  recaptchaSecretKey: null,
  sensitiveMediaDetection: 'none',
  sensitiveMediaDetectionSensitivity: 'medium',
  setSensitiveFlagAutomatically: false,
  enableSensitiveMediaDetectionForVideos: false,
  enableIpLogging: false,
  enableActiveEmailValidation: true,
  secureMode: false,
  privateMode: false,
  proxyAccountId: null,
  twitterConsumerKey: null,
  twitterConsumerSecret: null,
  githubClientId: null,
  githubClientSecret: null,
  discordClientId: null,
  discordClientSecret: null,
}

/** All settings: the usual ones, what the instance was started with, and what its staff has changed since. */
export function settingsOf(db: Database, given: Partial<InstanceMeta>): AdminMeta {
  // Later layers win, so a change by the staff beats what the instance was started with. The clone
  // keeps the lists in forStaff from being shared with the result.
  return { ...structuredClone(forStaff), ...instanceMeta(given), ...db.settings.get('changed')?.values }
}

/**
 * Picked by name: smtpPass and swPrivateKey match, smtpUser and discordClientId don't. A new
 * secret in forStaff stays hidden only if its name fits this pattern.
 */
const secrets = Object.keys(forStaff).filter(name => /Pass$|Secret|PrivateKey|AuthKey|AccessKey|ConsumerKey/.test(name))

export function withoutSecrets(settings: AdminMeta): AdminMeta {
  return { ...settings, ...Object.fromEntries(secrets.map(name => [name, null])) }
}

/**
 * Some settings are changed under one name and read under another: localDriveCapacityMb: 5 is kept
 * as driveCapacityPerLocalUserMb: 5.
 */
const readNames: Record<string, keyof AdminMeta | undefined> = {
  localDriveCapacityMb: 'driveCapacityPerLocalUserMb',
  remoteDriveCapacityMb: 'driveCapacityPerRemoteUserMb',
  swPublicKey: 'swPublickey',
}

/** Takes effect at once, and outlives a restart. */
export function changeSettings({ db, meta }: World, changes: AdminMetaChanges) {
  // Blank entries of lists are dropped, so ['a', ' '] becomes ['a'].
  const values: Partial<AdminMeta> = Object.fromEntries(Object.entries(changes).map(([name, value]) => [
    readNames[name] ?? name,
    Array.isArray(value) ? value.filter(entry => typeof entry !== 'string' || entry.trim()) : value,
  ]))
  Object.assign(meta, values)
  // Merged with earlier changes, which would otherwise be lost. Settings that nobody touched
  // aren't stored and keep following the lower layers.
  db.settings.add({ id: 'changed', values: { ...db.settings.get('changed')?.values, ...values } })
}
