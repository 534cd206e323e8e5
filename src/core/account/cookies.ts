const year = 60 * 60 * 24 * 365

export function getCookie(name: string): string | undefined {
  return document.cookie.split('; ').find(cookie => cookie.startsWith(`${name}=`))?.slice(name.length + 1)
}

/** Keeps a cookie for a year. */
export function setCookie(name: string, value: string, seconds = year): void {
  const secure = location.protocol === 'https:' ? '; Secure' : ''
  document.cookie = `${name}=${value}; path=/; max-age=${seconds}; SameSite=Lax${secure}`
}

export function expireCookie(name: string): void {
  setCookie(name, '', 0)
}
