import type { InstanceMeta } from '@/core/api/records/instance'

/** What the services of others need beyond the client's own policy, once an instance uses them. */
const scriptsOf = {
  enableHcaptcha: 'https://hcaptcha.com https://*.hcaptcha.com',
  enableRecaptcha: 'https://www.google.com/recaptcha/ https://www.gstatic.com/recaptcha/',
}

export function withOutsideServices(policy: string, meta: InstanceMeta): string {
  const added = Object.entries(scriptsOf).flatMap(([setting, sources]) => meta[setting as keyof typeof scriptsOf] ? [sources] : [])
  return policy.replace('script-src', ['script-src', ...added].join(' '))
}
