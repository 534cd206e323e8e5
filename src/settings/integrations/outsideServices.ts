/*
 * Turns the account's integrations into one list entry per service, in a fixed order, with a name,
 * an icon, whether the instance offers linking, and the linked account if there is one.
 * `isOffered` comes from the instance and `profile` from the account, so either may be there
 * without the other.
 */
import type { Integrations } from '@/core/api/records/account'
import { $instance } from '@/core/instance/instanceMeta'

interface OutsideService {
  /** as the server calls it */
  id: keyof Integrations
  name: string
  icon: string
  isOffered?: boolean
  /** the account that is linked */
  profile?: { handle: string, href: string }
}

/** The services that an account can be linked with, whether it is or not. */
export function outsideServices({ twitter, discord, github, spotify }: Integrations): OutsideService[] {
  // Encoding keeps a name within one path segment: 'a/b' becomes 'a%2Fb'.
  const address = (start: string, name: string) => start + encodeURIComponent(name)
  // Without a link `&&` leaves `profile` empty. Discord's address takes the id, while its handle
  // shows name and discriminator, as in 'ann#1234'.
  return [
    {
      id: 'twitter',
      name: 'Twitter',
      icon: 'ph-twitter-logo-bold',
      isOffered: $instance.enableTwitterIntegration,
      profile: twitter && { handle: twitter.screenName, href: address('https://twitter.com/', twitter.screenName) },
    },
    {
      id: 'discord',
      name: 'Discord',
      icon: 'ph-discord-logo-bold',
      isOffered: $instance.enableDiscordIntegration,
      profile: discord && { handle: `${discord.username}#${discord.discriminator}`, href: address('https://discord.com/users/', discord.id) },
    },
    {
      id: 'github',
      name: 'GitHub',
      icon: 'ph-github-logo-bold',
      isOffered: $instance.enableGithubIntegration,
      profile: github && { handle: github.login, href: address('https://github.com/', github.login) },
    },
    {
      id: 'spotify',
      name: 'Spotify',
      icon: 'ph-spotify-logo-bold',
      isOffered: $instance.enableSpotifyIntegration,
      profile: spotify && { handle: spotify.username, href: address('https://open.spotify.com/user/', spotify.externalUserId) },
    },
  ]
}
