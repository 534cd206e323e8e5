/*
 * Lets the staff read and change the settings of the instance, send mails and manage relays. The
 * forms near the top are put together from lists of names, one list for each kind of value, and
 * decide what 'admin/update-meta' accepts. What passes them and the checks on rights goes to
 * changeSettings, which applies and stores it. Relays are records in a table of their own, told
 * apart by their inbox.
 */
import type { Answers } from '../endpoint'
import type { Form, Forms } from '../parameters'
import type { Samples } from '../sampleWorld'
import type { World } from '../world'
import type { RelayRecord, SettingsEndpoints } from '@/core/api/endpoints/settings'
import type { AdminMeta, AdminMetaChanges } from '@/core/api/records/adminMeta'
import { administrator, moderator } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { listOf, number, oneOf, optional, orNull, text, yesOrNo } from '../parameters'
import { Table } from '../table'
import { changeSettings, withoutSecrets } from './settings'

export function tables() {
  return {
    /** one record, with what the staff has changed */
    settings: new Table<{ id: string, values: Partial<AdminMeta> }>(),
    relays: new Table<RelayRecord & { id: string }>(),
  }
}

export function addSamples({ db }: World, { ago }: Samples) {
  db.relays.add({ id: newId(ago(900).getTime()), inbox: 'https://relay.example/inbox', status: 'accepted' })
  db.relays.add({ id: newId(ago(20).getTime()), inbox: 'https://quiet-relay.example/inbox', status: 'rejected' })
}

const texts = optional(listOf(text))
/**
 * Null is a value of its own here: it clears a setting, whereas a name that isn't given leaves the
 * setting alone.
 */
const maybeText = optional(orNull(text))
const maybeNumber = optional(orNull(number))
const flag = optional(yesOrNo)

/**
 * `as const` keeps the names as literal types here and in the next two lists. Without it `all`
 * would return a record of any strings, and `changes` could no longer be checked name by name.
 */
const flags = ['preReleaseMode', 'disableRegistration', 'emailRequiredForSignup', 'enableEmail', 'enableHcaptcha', 'enableRecaptcha', 'disableLocalTimeline', 'disableRecommendedTimeline', 'disableGlobalTimeline', 'translatorAvailable', 'enableTwitterIntegration', 'enableDiscordIntegration', 'enableGithubIntegration', 'enableSpotifyIntegration', 'cacheRemoteFiles', 'enableServiceWorker', 'deeplIsPro', 'smtpSecure', 'useObjectStorage', 'objectStorageUseSSL', 'objectStorageUseProxy', 'objectStorageSetPublicRead', 'objectStorageS3ForcePathStyle', 'setSensitiveFlagAutomatically', 'enableSensitiveMediaDetectionForVideos', 'enableIpLogging', 'enableActiveEmailValidation', 'secureMode', 'privateMode'] as const
const nullableTexts = ['name', 'description', 'iconUrl', 'faviconUrl', 'bannerUrl', 'backgroundImageUrl', 'logoImageUrl', 'tosUrl', 'maintainerName', 'maintainerEmail', 'hcaptchaSiteKey', 'recaptchaSiteKey', 'defaultLightTheme', 'defaultDarkTheme', 'themeColor', 'swPublicKey', 'swPrivateKey', 'deeplAuthKey', 'loopcrateAuthKey', 'email', 'smtpHost', 'smtpUser', 'smtpPass', 'objectStorageBaseUrl', 'objectStorageBucket', 'objectStoragePrefix', 'objectStorageEndpoint', 'objectStorageRegion', 'objectStorageAccessKey', 'objectStorageSecretKey', 'previaProxy', 'hcaptchaSecretKey', 'recaptchaSecretKey', 'proxyAccountId', 'twitterConsumerKey', 'twitterConsumerSecret', 'githubClientId', 'githubClientSecret', 'discordClientId', 'discordClientSecret'] as const
const lists = ['pinnedUsers', 'recommendedInstances', 'allowedHosts', 'blockedHosts', 'customMOTD', 'customSplashIcons'] as const

/**
 * Gives each name the same form: all(['a', 'b'], flag) is { a: flag, b: flag }. The cast brings
 * back the names, which Object.fromEntries loses.
 */
const all = <Name extends string, T>(names: readonly Name[], form: Form<T>) => Object.fromEntries(names.map(name => [name, form])) as Record<Name, Form<T>>

/**
 * The names left out here have no form below, which is why the endpoint casts `changes` to the
 * full type.
 */
type Settable = Omit<AdminMetaChanges, 'version' | 'uri' | 'maxNoteTextLength' | 'emojis' | 'ads'>
const changes: Forms<Settable> = {
  ...all(flags, flag),
  ...all(nullableTexts, maybeText),
  ...all(lists, texts),
  localDriveCapacityMb: maybeNumber,
  remoteDriveCapacityMb: maybeNumber,
  smtpPort: maybeNumber,
  objectStoragePort: maybeNumber,
  sensitiveMediaDetection: optional(oneOf(['none', 'all', 'local', 'remote'])),
  sensitiveMediaDetectionSensitivity: optional(oneOf(['veryLow', 'low', 'medium', 'high', 'veryHigh'])),
}

/**
 * 'admin/meta' shows administrators everything, while other moderators get the secrets as null.
 * Its uri is the address of the running instance, whatever the settings hold.
 */
export const endpoints: Answers<SettingsEndpoints> = {
  'admin/meta': moderator({}, (_params, { me, url, meta }) => ({ ...(me.isAdmin ? meta : withoutSecrets(meta)), uri: url })),
  'admin/update-meta': moderator(changes as Forms<AdminMetaChanges>, (given, { me, ...world }) => {
    // Moderators who aren't administrators may change the blocked hosts and nothing else. One
    // other name among the given ones refuses the whole request, before anything has changed.
    if (!me.isAdmin && Object.keys(given).some(name => name !== 'blockedHosts'))
      fail('ACCESS_DENIED')
    // maybeNumber lets null through, but these two need a number. 0 is accepted.
    for (const param of ['localDriveCapacityMb', 'remoteDriveCapacityMb'] as const) {
      if (given[param] === null)
        fail('INVALID_PARAM', { param })
    }
    changeSettings(world, given)
  }),

  'admin/send-email': administrator({ to: text, subject: text, text }, ({ to, subject }, world) =>
    to.includes('@') ? world.sendMail({ to, subject, link: '' }) : fail('INVALID_EMAIL')),
  'admin/mass-email': administrator({ userIds: listOf(text), subject: text, text, html: orNull(text) }, ({ userIds, subject }, world) => {
    // An empty list of ids means everybody who has an address. The filter leaves out people
    // without one, so `email!` holds.
    for (const { email } of world.db.people.filter(({ id, email }) => email !== null && (!userIds.length || userIds.includes(id))))
      world.sendMail({ to: email!, subject, link: '' })
  }),

  'admin/relays/list': administrator({}, (_params, { db }) => [...db.relays].map(({ inbox, status }) => ({ inbox, status }))),
  'admin/relays/add': administrator({ inbox: text }, ({ inbox }, { db }) => {
    if (!/^https?:\/\//.test(inbox))
      fail('INVALID_PARAM', { param: 'inbox' })
    // Inboxes are compared letter by letter, so the same one with a slash added counts as another
    // relay.
    if (db.relays.find(relay => relay.inbox === inbox))
      fail('ALREADY_DONE')
    const relay = db.relays.add({ id: newId(), inbox, status: 'requesting' })
    // There is no real relay to wait for: the status turns from requesting to accepted after two
    // seconds. `unref` keeps this timer from holding up the end of the process.
    setTimeout(() => relay.status = 'accepted', 2000).unref()
  }),
  'admin/relays/remove': administrator({ inbox: text }, ({ inbox }, { db }) =>
    void (db.relays.deleteWhere(relay => relay.inbox === inbox) || fail('NO_SUCH_RELAY'))),
}
