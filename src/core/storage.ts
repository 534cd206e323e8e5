/** What the client keeps on this device, under the same keys as plain local storage. */
export const appLocalStorage: Pick<Storage, 'getItem' | 'setItem' | 'removeItem'> = localStorage

/** Reads a JSON entry. A damaged one counts as absent, so that it can't stop the client. */
export function readStored<T>(key: string): T | undefined {
  const text = appLocalStorage.getItem(key)
  if (text === null)
    return undefined
  try {
    return JSON.parse(text)
  }
  catch {
    console.warn(`The stored entry "${key}" is damaged`)
    return undefined
  }
}

/** Stores an entry as JSON, and tells whether there was room for it. */
export function writeStored(key: string, value: unknown): boolean {
  return writeText(key, JSON.stringify(value))
}

/** Like `writeStored`, for an entry that is plain text. */
export function writeText(key: string, text: string): boolean {
  try {
    appLocalStorage.setItem(key, text)
    return true
  }
  catch (error) {
    console.warn(`The entry "${key}" can't be stored`, error)
    return false
  }
}
