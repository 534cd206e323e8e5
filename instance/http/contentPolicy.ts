import type { World } from '../world'

/** What the ad network needs beyond the client's own policy. */
export function withAdNetwork(policy: string, { pageSettings: { adLoaderUrl, adDisplayUrl } }: World): string {
  const sources = [adLoaderUrl, adDisplayUrl].flatMap(address => address ? [new URL(address).origin] : [])
  return policy.replace('script-src', ['script-src', ...sources].join(' '))
}
