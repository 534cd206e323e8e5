/*
 * Lists the sign-in services as data: which settings hold the switch, the id and the secret of
 * each, and the path it calls back. The setting names are checked by type.
 */
import type { AdminMeta } from '@/core/api/records/adminMeta'

/**
 * Keeps the keys of `AdminMeta` that begin with one of the three prefixes, so `githubClientId`
 * passes and a misspelt name doesn't compile. A further service needs its prefix here and its
 * switch in `isOn`.
 */
type Credential = Extract<keyof AdminMeta, `${'twitterConsumer' | 'githubClient' | 'discordClient'}${string}`>

/** An outside service through which people can sign in. */
export interface Integration {
  name: string
  icon: string
  isOn: 'enableTwitterIntegration' | 'enableGithubIntegration' | 'enableDiscordIntegration'
  /**
   * `name` is the setting's key, `label` the text for people.
   */
  id: { name: Credential, label: string }
  secret: { name: Credential, label: string }
  /** where the service sends people back to */
  callback: string
}

export const integrations: Integration[] = [
  {
    name: 'Twitter',
    icon: 'ph-twitter-logo-bold ph-lg',
    isOn: 'enableTwitterIntegration',
    id: { name: 'twitterConsumerKey', label: 'Consumer Key' },
    secret: { name: 'twitterConsumerSecret', label: 'Consumer Secret' },
    callback: '/api/tw/cb',
  },
  {
    name: 'GitHub',
    icon: 'ph-github-logo-bold ph-lg',
    isOn: 'enableGithubIntegration',
    id: { name: 'githubClientId', label: 'Client ID' },
    secret: { name: 'githubClientSecret', label: 'Client Secret' },
    callback: '/api/gh/cb',
  },
  {
    name: 'Discord',
    icon: 'ph-discord-logo-bold ph-lg',
    isOn: 'enableDiscordIntegration',
    id: { name: 'discordClientId', label: 'Client ID' },
    secret: { name: 'discordClientSecret', label: 'Client Secret' },
    callback: '/api/dc/cb',
  },
]
