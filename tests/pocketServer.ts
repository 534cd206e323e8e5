import type { World } from '../instance/world'
import { vi } from 'vitest'
import { answer, whoAsks } from '../instance/api'
import { createDatabase } from '../instance/database'
import { ApiError } from '../instance/errors'
import { settingsOf } from '../instance/settings/settings'
import { Stream } from '../instance/stream/stream'

/** What becomes of a request: all goes well, it's lost on its way there or on the way back, it's refused, or its answer takes its time. */
export type Fate = 'answered' | 'lost' | 'unanswered' | 'refused' | 'slow'

/**
 * An instance without a network, for what is tried a thousand times. Each page has its own connection: nothing is heard
 * there any more once the next one has come.
 */
export function openPocketServer() {
  const db = createDatabase()
  const world: World = { url: location.origin, db, stream: new Stream(db), broadcasts: new Map(), meta: settingsOf(db, {}), folder: null, pageSettings: {}, mails: [], sendMail() {} }
  let page = 0
  const fates = new Map<string, Fate>()
  let slow: (() => void)[] = []

  vi.stubGlobal('fetch', async (url: string, { body }: { body?: string } = {}) => {
    const asking = page
    const endpoint = url.split('/api/')[1]
    if (!endpoint)
      return { ok: true, blob: async () => new Blob(['file']) }
    const { i, ...params } = JSON.parse(body!)
    const fate = fates.get(endpoint) ?? 'answered'
    const result = fate === 'lost' ? null : await answerTo(endpoint, i, params, fate === 'refused')
    if (fate === 'slow')
      await new Promise<void>(resolve => slow.push(resolve))
    if (page !== asking)
      await new Promise(() => {})
    if (!result)
      throw new TypeError('Failed to fetch')
    const { status, text } = fate === 'unanswered' ? { status: 502, text: '<h1>Bad gateway</h1>' } : result
    return { status, headers: new Headers(), text: async () => text }
  })

  async function answerTo(endpoint: string, credential: string, params: object, isRefused: boolean) {
    try {
      if (isRefused)
        throw new ApiError(400, { message: 'Not now', code: 'RATE_LIMIT', id: 'x' })
      const result = await answer({ ...world, me: whoAsks(world, credential, endpoint), ip: '' }, endpoint, { ...params })
      return { status: 200, text: JSON.stringify(result ?? null) }
    }
    catch (error) {
      if (!(error instanceof ApiError))
        throw error
      return { status: error.status, text: JSON.stringify({ error: error.body }) }
    }
  }

  return {
    world,
    fates,
    /** Lets the slow answers come. */
    release() {
      slow.forEach(answer => answer())
      slow = []
    },
    /** The page goes, and another one comes. */
    leave() {
      window.dispatchEvent(new Event('pagehide'))
      page++
    },
  }
}
