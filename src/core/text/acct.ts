export interface Acct {
  username: string
  /** null for a user of this instance */
  host: string | null
}

/** Reads a handle: `amy`, `@amy` or `amy@example.com`. */
export function parseAcct(text: string): Acct {
  const [username = '', host] = text.replace(/^@/, '').split('@', 2)
  return { username, host: host || null }
}

/** The handle without the leading at sign: `amy`, or `amy@example.com` for somebody elsewhere. */
export function formatAcct(user: Acct): string {
  return user.host ? `${user.username}@${user.host}` : user.username
}
