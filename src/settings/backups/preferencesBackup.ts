/*
 * Gathers this device's preferences into one record, takes plugin credentials out of it, and
 * checks records that come from elsewhere. `makeBackup` adds the version and host to what
 * `collectBackupSettings` reads from the two stores and the stored texts, then passes it all
 * through `withoutCredentials`. `validateBackupRecord` stands apart from that path and looks at
 * the outer shape of a record.
 */
import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { clientVersion } from '@/core/client'
import { host } from '@/core/instance/address'
import { isRecord } from '@/core/isRecord'
import { backedUpTexts, readStored } from '@/core/storage'
import { ColdStore } from '@/core/stores/ColdStore'
import { $store } from '@/core/stores/preferences'

type Preferences = typeof $store.state
type ColdSettings = typeof ColdStore.default

/**
 * Picked once, when the module loads, from the definitions marked `isBackedUp`.
 */
export const backupHotKeys = (Object.keys($store.def) as (keyof Preferences)[]).filter(name => $store.def[name].isBackedUp)

/**
 * `as const` keeps the literal names, from which the type of `cold` is made; `satisfies` rejects a
 * name that `ColdStore` has no default for.
 */
export const backupColdKeys = [
  'lightTheme',
  'darkTheme',
  'syncDeviceDarkMode',
  'plugins',
  'mediaVolume',
  'sound_masterVolume',
  'sound_note',
  'sound_noteMy',
  'sound_notification',
  'sound_chat',
  'sound_chatBg',
  'sound_antenna',
  'sound_channel',
] as const satisfies (keyof ColdSettings)[]

type BackedUpTexts = { [key in typeof backedUpTexts[number]]?: string | null }

export interface BackupSettings extends BackedUpTexts {
  hot?: Partial<Preferences>
  cold?: Partial<Pick<ColdSettings, typeof backupColdKeys[number]>>
}

export interface PreferencesBackup {
  name: string
  createdAt: string
  /** null until it's written over */
  updatedAt: string | null
  orvaneVersion: string
  host: string
  settings: BackupSettings
}

/**
 * Must name each field of `PreferencesBackup`: a record with a key that isn't here is refused.
 */
const backupFields = ['name', 'createdAt', 'updatedAt', 'orvaneVersion', 'host', 'settings']

export function collectBackupSettings(): BackupSettings {
  // The texts are spread beside `hot` and `cold`. One that isn't stored becomes null, as JSON
  // would leave out undefined.
  return {
    hot: Object.fromEntries(backupHotKeys.map(key => [key, $store.state[key]])),
    cold: Object.fromEntries(backupColdKeys.map(key => [key, ColdStore.get(key)])),
    ...Object.fromEntries(backedUpTexts.map(key => [key, readStored(key) ?? null])),
  }
}

/** A backup of the device as it is now. */
export function makeBackup(about: Pick<PreferencesBackup, 'name' | 'createdAt' | 'updatedAt'>): PreferencesBackup {
  return withoutCredentials({ ...about, orvaneVersion: clientVersion, host, settings: collectBackupSettings() })
}

/** Plugins hold credentials, and people's settings for them may be keys of other services. Neither leaves the device. */
export function withoutCredentials(backup: PreferencesBackup): PreferencesBackup {
  // `?.` because records from the server are cast to this type without a look at their settings.
  const plugins: unknown = backup.settings?.cold?.plugins
  if (!Array.isArray(plugins))
    return backup
  // JSON keeps `token` as null but leaves out the undefined `tokenUserId`. An entry that isn't a
  // record stays as it is.
  const bare = plugins.map((plugin: InstalledPlugin) => isRecord(plugin) ? { ...plugin, token: null, tokenUserId: undefined, configData: {} } : plugin)
  // Copies each level on the way down to `plugins`, so the backup passed in keeps its own.
  return { ...backup, settings: { ...backup.settings, cold: { ...backup.settings.cold, plugins: bare } } }
}

/** Throws an error that says what a record from a file lacks. What its settings say is looked at when they are applied. */
export function validateBackupRecord(record: unknown): asserts record is PreferencesBackup {
  const refuse = (message: string): never => {
    throw new Error(message)
  }
  const isDate = (value: unknown) => !Number.isNaN(new Date(value as string).getTime())
  // The `return` is what lets TypeScript treat `record` as a record from here on; a bare call of
  // `refuse` would not narrow it.
  if (!isRecord(record))
    return refuse('not an object')
  if (Object.keys(record).some(key => !backupFields.includes(key)))
    refuse('Unnecessary properties exist')
  if (!record.name)
    refuse('Missing required prop: name')
  if (!record.orvaneVersion)
    refuse('Missing required prop: orvaneVersion')
  if (!record.createdAt || !isDate(record.createdAt))
    refuse('createdAt is falsy or not Date')
  // A missing `updatedAt`, '' and 0 are falsy without being null, so they are refused below.
  if (record.updatedAt) {
    if (!isDate(record.updatedAt))
      refuse('updatedAt is not Date')
  }
  else if (record.updatedAt !== null) {
    refuse('updatedAt is not null')
  }
  if (!record.settings)
    refuse('Missing required prop: settings')
  if (!isRecord(record.settings))
    refuse('Invalid prop: settings')
}
