import type { ShallowRef } from 'vue'
import type { UrlSummary } from '@/core/api/records/urlSummary'
import { shallowRef } from 'vue'
import { instanceUrl } from '@/core/instance/address'
import { appLocalStorage } from '@/core/storage'
import { taskQueue } from '@/core/taskQueue'
import { urlQuery } from '@/core/text/query'

const summaries = new Map<string, ShallowRef<UrlSummary | null>>()

const longestWait = 20_000
// Browsers hold few connections to a host. A note full of links to slow pages must leave some for everything else.
// The latest asked for comes first: that's what somebody has just scrolled or pointed to.
const inTurn = taskQueue(3, { latestFirst: true })

/**
 * What a page says about itself. Null: nothing, or nothing yet; who draws it is drawn again with the answer.
 * Asks once for each page and language, however many notes link to it.
 */
export function summaryOf(link: URL): UrlSummary | null {
  const language = appLocalStorage.getItem('lang') ?? navigator.language
  const query = urlQuery({ url: summarizedPage(link), lang: language === 'ja-KS' ? 'ja-JP' : language })
  let summary = summaries.get(query)
  if (!summary) {
    summary = shallowRef(null)
    summaries.set(query, summary)
    ask(query, summary)
  }
  return summary.value
}

async function ask(query: string, summary: ShallowRef<UrlSummary | null>): Promise<void> {
  try {
    summary.value = await inTurn(() => requestSummary(query))
  }
  catch {
    // Whoever is drawn later tries again.
    summaries.delete(query)
  }
}

let answeringHost = location.origin

async function requestSummary(query: string): Promise<UrlSummary | null> {
  const response = await fetch(`${answeringHost}/url?${query}`, { credentials: 'omit', signal: AbortSignal.timeout(longestWait) })
  // A host that only serves the client's files sends the client itself. Then the instance may know more.
  if (answeringHost !== instanceUrl && response.headers.get('Content-Type')?.startsWith('text/html')) {
    answeringHost = instanceUrl
    return requestSummary(query)
  }
  if (!response.ok)
    throw new Error(`No link summary: ${response.status}`)
  const summary: UrlSummary = await response.json()
  return summary.url == null ? null : summary
}

/** The music pages say nothing about themselves; the same video's main page does. */
function summarizedPage(link: URL): string {
  const page = new URL(link)
  page.hash = ''
  if (page.host === 'music.youtube.com' && /^\/(?:watch|channel)/.test(page.pathname))
    page.host = 'www.youtube.com'
  return page.href
}
