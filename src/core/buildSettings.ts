const env: Record<string, string | undefined> = import.meta.env

/** Whoever serves the host page may enter further settings there, as JSON: so one build runs against any server. */
const served: Record<string, string | undefined> = JSON.parse(document.querySelector<HTMLMetaElement>('meta[name="pruffo-settings"]')?.content || '{}')

/**
 * Settings that are fixed when the client is built, each from the environment variable beside it.
 * What has no address is switched off.
 */
export const buildSettings = {
  /** The instance that the client belongs to. Without it, that's the server that serves the client. */
  instanceUrl: env.INSTANCE_URL,
  /** Serves the pictures of Unicode emoji under `/twemoji/`. Without it the instance does. */
  emojiImageBase: env.PRUFFO_EMOJI_IMAGE_URL,
  /** The picture of lists that hold nothing. Without it, the instance's information badge. */
  emptyListImageUrl: env.PRUFFO_EMPTY_LIST_IMAGE_URL,
  /** The hosts of the two captcha services' scripts; empty for the instance's own. */
  hcaptchaUrl: served.hcaptchaUrl ?? env.PRUFFO_HCAPTCHA_URL ?? 'https://js.hcaptcha.com',
  /** What hCaptcha publishes for trying its widget out. */
  hcaptchaTestKey: env.PRUFFO_HCAPTCHA_TEST_KEY ?? '10000000-ffff-ffff-ffff-000000000001',
  recaptchaUrl: served.recaptchaUrl ?? env.PRUFFO_RECAPTCHA_URL ?? 'https://www.google.com',
  /** The site of the service that the GIF search asks. */
  gifSiteUrl: env.PRUFFO_GIF_SITE_URL ?? 'https://tenor.com',
  /** The account with the ad network AdSense, and the addresses of its loader, its older display script and its test page. */
  adClient: served.adClient ?? env.PRUFFO_AD_CLIENT ?? '',
  adSlot: served.adSlot ?? env.PRUFFO_AD_SLOT ?? '',
  adLayoutKey: served.adLayoutKey ?? env.PRUFFO_AD_LAYOUT_KEY ?? '',
  adLoaderUrl: served.adLoaderUrl ?? env.PRUFFO_AD_LOADER_URL,
  adDisplayUrl: served.adDisplayUrl ?? env.PRUFFO_AD_DISPLAY_URL,
  adTestUrl: served.adTestUrl ?? env.PRUFFO_AD_TEST_URL,
  /** The channel where people share themes. */
  themeChannelId: env.PRUFFO_THEME_CHANNEL_ID,
  /** The news feed that a new status bar shows. */
  feedUrl: env.PRUFFO_FEED_URL,
  /** Where the help menu's documentation stands. */
  documentationUrl: env.PRUFFO_DOCUMENTATION_URL,
  /** What the page about the client leads to: its makers' site, its source code, and its contributors' pages with blanks between. */
  websiteUrl: env.PRUFFO_WEBSITE_URL,
  sourceUrl: env.PRUFFO_SOURCE_URL,
  contributorUrls: env.PRUFFO_CONTRIBUTOR_URLS?.split(/\s+/).filter(Boolean) ?? [],
  /** Takes live pictures from cameras (a web socket), hands them on to the second address, and plays them from the third. */
  liveRelayUrl: served.liveRelayUrl ?? env.PRUFFO_LIVE_RELAY_URL,
  liveIngestUrl: served.liveIngestUrl ?? env.PRUFFO_LIVE_INGEST_URL,
  livePlaybackUrl: served.livePlaybackUrl ?? env.PRUFFO_LIVE_PLAYBACK_URL,
}
