import { instanceUrl } from '../instance/address'

const year = 60 * 60 * 24 * 365

export function getCookie(name: string): string | undefined {
  return document.cookie.split('; ').find(cookie => cookie.startsWith(`${name}=`))?.slice(name.length + 1)
}

/** Keeps a cookie for a year. */
function setCookie(name: string, value: string, seconds = year): void {
  const secure = location.protocol === 'https:' ? '; Secure' : ''
  document.cookie = `${name}=${value}; path=/; max-age=${seconds}; SameSite=Lax${secure}`
}

/**
 * For the instance's own files and pages. Another host that serves the client would hear it with each of its files;
 * the ports of one host share their cookies anyway.
 */
export function setCredentialCookie(name: 'token' | 'igi', credential: string): void {
  if (new URL(instanceUrl).hostname === location.hostname)
    setCookie(name, credential)
}

export function expireCookie(name: string): void {
  setCookie(name, '', 0)
}
