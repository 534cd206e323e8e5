type QueryValue = string | number | boolean | null | undefined | (string | number)[]

/** Joins the entries that have a value into a query text; a list becomes its items joined by commas. */
export function urlQuery(entries: Record<string, QueryValue>): string {
  return Object.entries(entries)
    .filter(([, value]) => value !== undefined && !(Array.isArray(value) && value.length === 0))
    .map(([key, value]) => `${key}=${encodeURIComponent(String(value))}`)
    .join('&')
}

/** Adds a query word to an address that may have a query already. */
export function appendQuery(address: string, query: string): string {
  const joint = !address.includes('?') ? '?' : address.endsWith('?') ? '' : '&'
  return address + joint + query
}

/** The query of a path. A page's properties are decoded twice, which turns an encoded "&" into a real one. */
export function queryOf(path: string): URLSearchParams {
  return new URLSearchParams(/^[^?#]*\?([^#]*)/.exec(path)?.[1])
}
