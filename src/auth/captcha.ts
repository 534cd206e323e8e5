/*
 * Puts a captcha provider's script on the page and gives access to the object it leaves in the
 * global scope. Until the script has run, `captchaService` gives undefined, so callers wait for
 * `loadCaptcha` first.
 */
import { buildSettings } from '@/core/buildSettings'

export type CaptchaProvider = 'hcaptcha' | 'recaptcha'

interface CaptchaService {
  render?: (element: HTMLElement, options: Record<string, unknown>) => void
  reset?: () => void
}

const providers = {
  hcaptcha: { global: 'hcaptcha', script: `${buildSettings.hcaptchaUrl}/1/api.js?render=explicit&recaptchacompat=off` },
  recaptcha: { global: 'grecaptcha', script: `${buildSettings.recaptchaUrl}/recaptcha/api.js?render=explicit` },
}

export function captchaService(provider: CaptchaProvider): CaptchaService | undefined {
  return (globalThis as Record<string, any>)[providers[provider].global]
}

/** Adds the service's script to the page once. While it can't be loaded, the promise doesn't settle. */
export function loadCaptcha(provider: CaptchaProvider): Promise<void> {
  return new Promise((resolve) => {
    // Once the service is there, its load event may have passed and would not come again.
    if (captchaService(provider)) {
      resolve()
      return
    }
    // The provider's name is the element's id, so forms that load at the same time share one
    // script.
    let script = document.getElementById(provider) as HTMLScriptElement | null
    if (!script) {
      script = document.createElement('script')
      script.id = provider
      script.async = true
      script.src = providers[provider].script
      // The next form tries again.
      script.addEventListener('error', () => script!.remove())
      document.head.append(script)
    }
    script.addEventListener('load', () => resolve())
  })
}
