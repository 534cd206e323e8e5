import type { World } from '../world'

/** What the services of others need beyond the client's own policy, once an instance uses them. */
const scriptsOf = {
  enableHcaptcha: 'https://hcaptcha.com https://*.hcaptcha.com',
  enableRecaptcha: 'https://www.google.com/recaptcha/ https://www.gstatic.com/recaptcha/',
}

export function withOutsideServices(policy: string, { meta, pageSettings: { adLoaderUrl, adDisplayUrl } }: World): string {
  const added = Object.entries(scriptsOf).flatMap(([setting, sources]) => meta[setting as keyof typeof scriptsOf] ? [sources] : [])
  const ofAds = [adLoaderUrl, adDisplayUrl].flatMap(address => address ? [new URL(address).origin] : [])
  return policy.replace('script-src', ['script-src', ...added, ...ofAds].join(' '))
}
