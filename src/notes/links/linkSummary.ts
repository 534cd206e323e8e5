import type { UrlSummary } from '@/core/api/records/urlSummary'
import { instanceUrl } from '@/core/instance/address'
import { appLocalStorage } from '@/core/storage'
import { taskQueue } from '@/core/taskQueue'
import { urlQuery } from '@/core/text/query'

const summaries = new Map<string, Promise<UrlSummary | null>>()

const longestWait = 20_000
// Browsers hold few connections to a host. A note full of links to slow pages must leave some for everything else.
// The latest asked for comes first: that's what somebody has just scrolled or pointed to.
const inTurn = taskQueue(3, { latestFirst: true })

/** Asks once for each page and language, however many notes link to it. Null: there is nothing to show. */
export function fetchLinkSummary(link: URL): Promise<UrlSummary | null> {
  const language = appLocalStorage.getItem('lang') ?? navigator.language
  const query = urlQuery({ url: summarizedPage(link), lang: language === 'ja-KS' ? 'ja-JP' : language })
  let summary = summaries.get(query)
  if (!summary) {
    summary = inTurn(() => requestSummary(query))
    summaries.set(query, summary)
    // A card that comes later tries again.
    summary.catch(() => summaries.delete(query))
  }
  return summary.catch(() => null)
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
