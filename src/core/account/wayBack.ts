const key = 'wayBack'

/** For whoever leaves to sign in through an outside service, which sends people to the home page afterwards. */
export function rememberWayBack(): void {
  sessionStorage.setItem(key, location.pathname + location.search)
}

export function takeWayBack(): string | undefined {
  const path = sessionStorage.getItem(key) ?? undefined
  sessionStorage.removeItem(key)
  return path
}
