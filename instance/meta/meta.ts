/*
 * Builds the complete settings of an instance from fixed defaults, the version in the package
 * manifest and whatever the caller gives. The keys of the result without arguments also serve as
 * the list of settings shown to everybody, so adding a default here publishes it.
 */
import type { InstanceMeta } from '@/core/api/records/instance'
import manifest from '../../package.json' with { type: 'json' }
import { emojis } from '../emojis/sampleEmojis'

/** Accounts can be linked with each of them. */
export const allServices = {
  enableTwitterIntegration: true,
  enableDiscordIntegration: true,
  enableGithubIntegration: true,
  enableSpotifyIntegration: true,
} satisfies Partial<InstanceMeta>

/** What an instance says about itself unless told otherwise. */
export function instanceMeta(given: Partial<InstanceMeta> = {}): InstanceMeta {
  // The given values are spread last and win: instanceMeta({ name: 'Test' }) changes the name and
  // keeps the rest. Passing allServices turns on the four integrations, which are off by default.
  return {
    version: manifest.version,
    name: 'Pruffo at home',
    description: 'A small instance on your own computer, for trying things out.',
    uri: '',
    iconUrl: '/static-assets/icon.svg',
    faviconUrl: null,
    bannerUrl: null,
    backgroundImageUrl: null,
    logoImageUrl: null,
    tosUrl: null,
    maintainerName: 'You',
    maintainerEmail: 'you@example.com',
    preReleaseMode: false,
    disableRegistration: false,
    emailRequiredForSignup: false,
    enableEmail: true,
    enableHcaptcha: false,
    hcaptchaSiteKey: null,
    enableRecaptcha: false,
    recaptchaSiteKey: null,
    disableLocalTimeline: false,
    disableRecommendedTimeline: false,
    disableGlobalTimeline: false,
    swPublickey: null,
    maxNoteTextLength: 3000,
    emojis,
    ads: [],
    defaultLightTheme: null,
    defaultDarkTheme: null,
    translatorAvailable: true,
    enableTwitterIntegration: false,
    enableDiscordIntegration: false,
    enableGithubIntegration: false,
    enableSpotifyIntegration: false,
    driveCapacityPerLocalUserMb: 1000,
    ...given,
  }
}
