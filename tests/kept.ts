/*
 * Gathers local storage, the first object store of each IndexedDB database and the context's
 * cookies into one JSON string that can be searched as text.
 */
import type { Page } from '@playwright/test'

/** Everything that this browser still keeps for the client. */
export async function kept(page: Page): Promise<string> {
  const stored = await page.evaluate(async () => {
    const databases = await indexedDB.databases()
    const values = await Promise.all(databases.map(({ name }) => new Promise((resolve) => {
      // Opened without a version, an existing database keeps the one it has.
      const request = indexedDB.open(name!)
      request.onsuccess = () => {
        const store = request.result.objectStoreNames[0]!
        request.result.transaction(store).objectStore(store).getAll().onsuccess = event => resolve((event.target as IDBRequest).result)
      }
    })))
    return [{ ...localStorage }, values]
  })
  return JSON.stringify([stored, await page.context().cookies()])
}
