import type { BackupSettings } from './preferencesBackup'
import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { $i } from '@/core/account/account'
import { instanceUrl } from '@/core/instance/address'
import { isRecord } from '@/core/isRecord'
import { backedUpTexts, changeTogether, readStored, removeStored, writeStored } from '@/core/storage'
import { ColdStore } from '@/core/stores/ColdStore'
import { $store } from '@/core/stores/preferences'
import { asksBeyondOwnFiles, cssUrl } from '@/core/text/cssUrl'
import { parseUrl } from '@/core/text/links'
import { validateTheme } from '@/themes/validateTheme'
import { backupColdKeys, backupHotKeys } from './preferencesBackup'

type Check = (value: unknown) => boolean

const isText: Check = value => typeof value === 'string'
const isYesOrNo: Check = value => typeof value === 'boolean'
const isNumber: Check = value => typeof value === 'number'
const isList: Check = Array.isArray
const oneOf = (...values: unknown[]): Check => value => values.includes(value)
const either = (...checks: Check[]): Check => value => checks.some(check => check(value))
const maybe = (check: Check): Check => either(oneOf(undefined, null), check)
const listOf = (check: Check): Check => value => Array.isArray(value) && value.every(check)
function recordOf(fields: Record<string, Check>): Check {
  return value =>
    isRecord(value) && Object.entries(fields).every(([name, check]) => check(value[name]))
}

const isSound = recordOf({ type: either(oneOf(null), isText), volume: isNumber })

/** Whoever reads these takes their records for what their types say. Of the others the kind of the default is enough. */
const checks: Record<string, Check> = {
  menu: listOf(isText),
  tl: recordOf({ src: isText }),
  overridedDeviceKind: oneOf(null, 'smartphone', 'tablet', 'desktop'),
  statusbars: listOf(recordOf({
    id: isText,
    type: oneOf(null, 'rss', 'federation', 'userList'),
    name: maybe(isText),
    black: maybe(isYesOrNo),
    size: oneOf(undefined, 'verySmall', 'small', 'medium', 'large', 'veryLarge'),
    props: recordOf({
      url: maybe(isText),
      shuffle: maybe(isYesOrNo),
      refreshIntervalSec: maybe(isNumber),
      display: maybe(isText),
      marqueeDuration: maybe(isNumber),
      marqueeReverse: maybe(isYesOrNo),
      colored: maybe(isYesOrNo),
      userListId: maybe(isText),
    }),
  })),
  widgets: listOf(recordOf({ name: isText, id: isText, place: oneOf(undefined, null, 'left', 'right'), data: isRecord })),
  lightTheme: validateTheme,
  darkTheme: validateTheme,
  plugins: listOf(recordOf({
    id: isText,
    active: isYesOrNo,
    name: isText,
    version: either(isText, isNumber),
    author: isText,
    description: maybe(isText),
    permissions: maybe(listOf(isText)),
    config: maybe(isRecord),
    ast: either(isText, isList),
  })),
  ...Object.fromEntries(backupColdKeys.filter(key => isRecord(ColdStore.default[key]) && key.startsWith('sound_')).map(key => [key, isSound])),
}

const kindOf = (value: unknown) => Array.isArray(value) ? 'list' : value === null ? 'null' : typeof value

/** The values of the keys that a record has. */
function take<Key extends string>(from: unknown, keys: readonly Key[], defaultOf: (key: Key) => unknown): Partial<Record<Key, any>> {
  const record = from ?? {}
  if (!isRecord(record))
    throw new TypeError('settings')
  const given = keys.filter(key => Object.hasOwn(record, key)).map((key) => {
    // Earlier versions left an empty slot in the menu.
    const value = key === 'menu' && Array.isArray(record[key]) ? record[key].filter(item => item !== null) : record[key]
    const isRight = checks[key]?.(value) ?? kindOf(value) === kindOf(defaultOf(key))
    if (!isRight)
      throw new TypeError(key)
    return [key, value]
  })
  return Object.fromEntries(given)
}

/** What came with a backup may be a stranger's code: it waits until somebody switches it on. */
function pluginsFrom(backup: InstalledPlugin[]): InstalledPlugin[] {
  const installed = ColdStore.get('plugins')
  const plugins = backup.map((plugin) => {
    const same = installed.find(({ id, ast }) => id === plugin.id && JSON.stringify(ast) === JSON.stringify(plugin.ast))
    return same
      ? { ...plugin, installerId: same.installerId, token: same.token, tokenUserId: same.tokenUserId, configData: same.configData }
      : { ...plugin, installerId: $i?.id, active: false, token: null, configData: {} }
  })
  // Other people use this device, too.
  return [...plugins, ...installed.filter(({ id, installerId }) => installerId !== $i?.id && !plugins.some(plugin => plugin.id === id))]
}

function programsOf(widgets: unknown): unknown[] {
  return Array.isArray(widgets) ? widgets.map(widget => widget?.data?.script).filter(Boolean) : []
}

/**
 * Whether a backup's widgets have programs that this device doesn't know. They run with the whole account as soon as
 * somebody presses a button, which may be called anything.
 */
export function bringsPrograms({ hot }: BackupSettings): boolean {
  const known = programsOf($store.state.widgets)
  return programsOf(hot?.widgets).some(program => !known.includes(program))
}

/**
 * Whether a picture comes from the instance, or from where it keeps people's files, such as their own avatar. Each start
 * would tell any other host of it. Themes ask for no more either.
 */
function isPictureOfOwn(address: string): boolean {
  const url = parseUrl(address)
  const isStored = url && !url.search && url.origin !== instanceUrl && url.origin === parseUrl($i?.avatarUrl ?? '')?.origin
  return isStored || !asksBeyondOwnFiles(cssUrl(address) ?? '')
}

/**
 * Takes over what a backup says, all of it or nothing. Throws a `TypeError` with the name of a setting that can't be
 * used, and returns false when this device has no room.
 */
export function applyBackup(settings: BackupSettings): boolean {
  const hot = take(settings.hot, backupHotKeys, key => $store.def[key].default)
  const cold = take(settings.cold, backupColdKeys, key => ColdStore.default[key])
  if (cold.plugins)
    cold.plugins = pluginsFrom(cold.plugins)
  const texts = backedUpTexts.map((key) => {
    const text = settings[key] ?? null
    if (text !== null && !isText(text))
      throw new TypeError(key)
    // An address may be empty: then there is a wallpaper that shows nothing. One from elsewhere leaves the present one.
    if (key === 'wallpaper')
      return [key, text === null || isPictureOfOwn(text) ? text : readStored(key) ?? null] as const
    return [key, text || null] as const
  })

  const coldEntries = Object.entries(cold) as [keyof typeof cold, any][]
  const isStored = changeTogether(() =>
    coldEntries.every(([key, value]) => writeStored(`orux:${key}`, value))
    && texts.every(([key, text]) => text === null ? (removeStored(key), true) : writeStored(key, text))
    && $store.setTogether(hot))
  // They are there already: now whoever follows them hears of it.
  if (isStored)
    coldEntries.forEach(([key, value]) => ColdStore.set(key, value))
  return isStored
}
