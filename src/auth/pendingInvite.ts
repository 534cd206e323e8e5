const key = 'pendingInviteCode'

/** The invitation that brought somebody here. It waits in this tab until an account accepts it. */
export const pendingInviteCode = {
  get: (): string | null => sessionStorage.getItem(key) || null,
  set: (code: string): void => sessionStorage.setItem(key, code),
  remove: (): void => sessionStorage.removeItem(key),
}
