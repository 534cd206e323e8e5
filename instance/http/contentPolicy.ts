import type { World } from '../world'

/** What captchas need beyond the client's own policy. Administrators see one before they switch it on. */
const captchas = 'https://hcaptcha.com https://*.hcaptcha.com https://www.google.com/recaptcha/ https://www.gstatic.com/recaptcha/'

export function withOutsideServices(policy: string, { pageSettings: { adLoaderUrl, adDisplayUrl } }: World): string {
  const ofAds = [adLoaderUrl, adDisplayUrl].flatMap(address => address ? [new URL(address).origin] : [])
  return policy.replace('script-src', ['script-src', captchas, ...ofAds].join(' '))
}
