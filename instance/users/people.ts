/*
 * Creates accounts, finds them by credential or handle, and gives the short view of a person that
 * other views build on. A new account is put together from fixed defaults, the settings accounts
 * begin with and the caller's draft, with its secrets set apart from the rest. Credentials are
 * looked up by their hash, and handles without regard to case or to how the host is spelled. The
 * views read the stored person and turn addresses into ones that fit this instance's world.
 */
import type { Database } from '../database'
import type { World } from '../world'
import type { Person } from './records'
import type { NowPlayingSong } from '@/core/api/records/music'
import type { UserLite } from '@/core/api/records/user'
import { domainToASCII } from 'node:url'
import { hashOfCredential, hashOfPassword, randomText } from '../account/credentials'
import { now } from '../clock'
import { emojisIn } from '../emojis/emojis'
import { newId } from '../ids'
import { addressOf } from '../world'

/**
 * Everything but the username may be left out. The password and the means of a second factor stand
 * here in the open, and createPerson moves them into the person's secrets.
 */
export interface PersonDraft extends Partial<Omit<Person, 'id' | 'secrets'>> {
  username: string
  password?: string
  oneTimeSeed?: string
  securityKeys?: Person['secrets']['securityKeys']
}

/** What accounts begin with. */
export function initialSettings() {
  return {
    emailNotificationTypes: ['follow', 'receiveFollowRequest', 'groupInvited'],
    receiveAnnouncementEmail: false,
    ffVisibility: 'public',
    mutedWords: [],
    mutedInstances: [],
    mutingNotificationTypes: [],
    lang: null,
    showTimelineReplies: false,
    alwaysMarkNsfw: false,
    autoSensitive: false,
    autoAcceptFollowed: false,
    hideOnlineStatus: false,
    noCrawle: false,
    isExplorable: true,
    injectFeaturedNote: false,
    lastfmUsername: null,
  } satisfies Partial<Person>
}

export function createPerson({ db }: World, draft: PersonDraft): Person {
  // Takes the secret parts out first, since the rest of the draft is spread over the person and
  // would carry a plain password with it.
  const { password, oneTimeSeed, securityKeys, ...given } = draft
  const createdAt = given.createdAt ?? now().toISOString()
  // Later entries win: the draft replaces the defaults and settings, while createdAt, id and
  // secrets come after it and cannot be overridden. A key that the draft holds as undefined still
  // replaces its default. The id is made from createdAt, so a backdated account gets an id of that
  // time too.
  return db.people.add({
    host: null,
    name: null,
    avatarUrl: null,
    avatarBlurhash: null,
    avatarDecorations: [],
    isCat: false,
    isLive: false,
    isBot: false,
    isAdmin: false,
    isModerator: false,
    isVerified: false,
    isOG: false,
    isTranslator: false,
    description: null,
    bannerUrl: null,
    location: null,
    birthday: null,
    fields: [],
    userNumber: db.people.size + 1,
    isLocked: false,
    publicReactions: true,
    profileCss: null,
    isSilenced: false,
    isSuspended: false,
    usePasswordLessLogin: false,
    isDeleted: false,
    avatarId: null,
    bannerId: null,
    pinnedNoteIds: [],
    pinnedPageId: null,
    email: null,
    emailVerified: false,
    ...initialSettings(),
    song: null,
    lastActiveAt: createdAt,
    ...given,
    createdAt,
    id: newId(Date.parse(createdAt)),
    secrets: {
      passwordHash: password === undefined ? null : hashOfPassword(password),
      oneTimeSeed: oneTimeSeed ?? null,
      securityKeys: securityKeys ?? [],
    },
  })
}

/** Signs a person in: the credential is told once and kept only as a hash. */
export function issueCredential(db: Database, userId: string): string {
  const credential = randomText()
  db.credentials.add({ id: hashOfCredential(credential), userId })
  return credential
}

/**
 * Must hash in the same way as issueCredential, because the hash is the key of the row; a change
 * to one alone would sign everybody out.
 */
export function personOfCredential(db: Database, credential: string): Person | undefined {
  return db.people.get(db.credentials.get(hashOfCredential(credential))?.userId)
}

/**
 * Both sides are normalised before they are compared. A host that is missing, null or empty means
 * this instance, whose people have a null host, so a bare username never finds somebody from
 * elsewhere.
 */
export function findPerson(db: Database, username: string, host?: string | null): Person | undefined {
  const name = username.toLowerCase()
  const place = asciiHost(host)
  return db.people.find(person => person.username.toLowerCase() === name && asciiHost(person.host) === place)
}

/** As mentions write it, whose letters are ASCII only. */
function asciiHost(host: string | null | undefined): string | null {
  // An international name such as "español.com" becomes "xn--espaol-zwa.com", so both spellings
  // meet. Node answers an empty string for an invalid domain, and then the host is kept as it was
  // given.
  return host ? domainToASCII(host) || host : null
}

/**
 * Names each field it gives out, so a new field of Person, or a secret, does not reach clients by
 * itself. Only people from other instances carry instance.
 */
export function userLite(world: World, person: Person): UserLite {
  const { id, username, host, name, avatarUrl, avatarBlurhash, avatarDecorations, instance, isCat, isLive, isBot, isAdmin, isModerator, isVerified, isOG, isTranslator } = person
  return {
    id,
    username,
    host,
    name,
    avatarUrl: addressOf(world, avatarUrl),
    avatarBlurhash,
    avatarDecorations: avatarDecorations.map(placement => ({ ...placement, url: addressOf(world, placement.url) })),
    emojis: emojisIn(world, [name], host),
    onlineStatus: onlineStatus(world, person),
    ...(host === null ? {} : { instance }),
    isCat,
    isLive,
    isBot,
    isAdmin,
    isModerator,
    isVerified,
    isOG,
    isTranslator,
  }
}

function onlineStatus({ stream }: World, person: Person): UserLite['onlineStatus'] {
  // Comes before the check of the connection, so that somebody who hides their status is not given
  // away by being connected.
  if (person.host !== null || person.hideOnlineStatus)
    return 'unknown'
  if (stream.isConnected(person.id))
    return 'online'
  // Without a connection, the last three days decide: last active two days ago is 'active', four
  // days ago 'offline'.
  return Date.now() - Date.parse(person.lastActiveAt) < 3 * 24 * 60 * 60 * 1000 ? 'active' : 'offline'
}

export function nowPlaying(world: World, userId: string): NowPlayingSong | null {
  const song = world.db.people.get(userId)?.song ?? null
  // The spread makes a new object, so the stored song keeps its own address. An unknown person and
  // one who plays nothing both give null.
  return song && { ...song, ...(song.coverArtUrl ? { coverArtUrl: addressOf(world, song.coverArtUrl) } : {}) }
}
