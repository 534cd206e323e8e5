/*
 * Joins the endpoint maps of all topics into one interface: each key is an endpoint's path, each
 * value pairs the `params` it takes with the `result` it gives. `Endpoint`, `Params` and `Result`
 * are looked up from that interface, so a path given to a generic function settles what may be
 * sent and what comes back. These are types only: they vanish when compiled, and no answer is
 * checked against them at run time. A new topic takes effect once its map is also named in the
 * `extends` list; two maps that give the same path different types don't compile.
 */
import type { AccountEndpoints } from './endpoints/account'
import type { AntennaEndpoints } from './endpoints/antennas'
import type { AppEndpoints } from './endpoints/apps'
import type { ChannelEndpoints } from './endpoints/channels'
import type { ChartEndpoints } from './endpoints/charts'
import type { ClipEndpoints } from './endpoints/clips'
import type { CollectionEndpoints } from './endpoints/collections'
import type { ContactEndpoints } from './endpoints/contacts'
import type { DecorationEndpoints } from './endpoints/decorations'
import type { DriveEndpoints } from './endpoints/drive'
import type { EmojiEndpoints } from './endpoints/emojis'
import type { FederationEndpoints } from './endpoints/federation'
import type { FollowingEndpoints } from './endpoints/following'
import type { GalleryEndpoints } from './endpoints/gallery'
import type { GameEndpoints } from './endpoints/game'
import type { GifEndpoints } from './endpoints/gifs'
import type { HashtagEndpoints } from './endpoints/hashtags'
import type { InstanceEndpoints } from './endpoints/instance'
import type { JoiningEndpoints } from './endpoints/joining'
import type { LiveEndpoints } from './endpoints/live'
import type { MessagingEndpoints } from './endpoints/messaging'
import type { ModerationEndpoints } from './endpoints/moderation'
import type { MonitoringEndpoints } from './endpoints/monitoring'
import type { NewsEndpoints } from './endpoints/news'
import type { NoteEndpoints } from './endpoints/notes'
import type { NotificationEndpoints } from './endpoints/notifications'
import type { PageEndpoints } from './endpoints/pages'
import type { ReactionEndpoints } from './endpoints/reactions'
import type { RegistryEndpoints } from './endpoints/registry'
import type { SearchEndpoints } from './endpoints/search'
import type { SecurityEndpoints } from './endpoints/security'
import type { SettingsEndpoints } from './endpoints/settings'
import type { SignalEndpoints } from './endpoints/signals'
import type { StoryEndpoints } from './endpoints/stories'
import type { TimelineEndpoints } from './endpoints/timelines'
import type { TransferEndpoints } from './endpoints/transfers'
import type { UserEndpoints } from './endpoints/users'
import type { WebhookEndpoints } from './endpoints/webhooks'
import type { UserDetailed } from './records/user'

/** Everything the client asks of the server, endpoint by endpoint. The local instance implements the same types. */
export interface Endpoints extends
  AccountEndpoints,
  AntennaEndpoints,
  AppEndpoints,
  ChannelEndpoints,
  ChartEndpoints,
  ClipEndpoints,
  CollectionEndpoints,
  ContactEndpoints,
  DecorationEndpoints,
  DriveEndpoints,
  EmojiEndpoints,
  FederationEndpoints,
  FollowingEndpoints,
  GameEndpoints,
  GalleryEndpoints,
  GifEndpoints,
  HashtagEndpoints,
  InstanceEndpoints,
  JoiningEndpoints,
  LiveEndpoints,
  MessagingEndpoints,
  ModerationEndpoints,
  MonitoringEndpoints,
  NewsEndpoints,
  NoteEndpoints,
  NotificationEndpoints,
  PageEndpoints,
  ReactionEndpoints,
  RegistryEndpoints,
  SecurityEndpoints,
  SearchEndpoints,
  SettingsEndpoints,
  SignalEndpoints,
  StoryEndpoints,
  TimelineEndpoints,
  TransferEndpoints,
  UserEndpoints,
  WebhookEndpoints {}

/**
 * The union of all paths, such as 'clips/show' or 'meta'. A misspelt path is therefore an error at
 * compile time, and a new entry in any of the maps widens the union by itself.
 */
export type Endpoint = keyof Endpoints
/**
 * With `E` inferred from the path, `askAheadNextTime('clips/show', …)` accepts `{ clipId: string
 * }` and nothing less. Where `E` is itself a union of paths, this becomes the union of their
 * params, and no longer ties one path to its own.
 */
export type Params<E extends Endpoint> = Endpoints[E]['params']

/** `users/show` is the one endpoint whose answer depends on what it is asked: a person, or a list of them. */
export type Result<E extends Endpoint, P = Params<E>> = E extends 'users/show'
  ? P extends { userIds: string[] } ? UserDetailed[] : UserDetailed
  : Endpoints[E]['result']
