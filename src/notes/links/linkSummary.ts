import type { ShallowRef } from 'vue'
import type { UrlSummary } from '@/core/api/records/urlSummary'
import { shallowRef } from 'vue'
import { askOwnHost } from '@/core/api/askOwnHost'
import { afterNextFrame } from '@/core/nextFrame'
import { readStored } from '@/core/storage'
import { taskQueue } from '@/core/taskQueue'
import { urlQuery } from '@/core/text/query'

const summaries = new Map<string, ShallowRef<UrlSummary | null>>()

// Browsers hold few connections to a host. A note full of links to slow pages must leave some for everything else.
// The latest asked for comes first: that's what somebody has just scrolled or pointed to.
const inTurn = taskQueue(3, { latestFirst: true })

/**
 * What a page says about itself. Null: nothing, or nothing yet; who draws it is drawn again with the answer.
 * Asks once for each page, however many notes link to it.
 */
export function summaryOf({ href }: URL): UrlSummary | null {
  const page = href.replace(/#.*/, '')
  let summary = summaries.get(page)
  if (!summary) {
    summary = shallowRef(null)
    summaries.set(page, summary)
    ask(page, summary)
  }
  return summary.value
}

async function ask(page: string, summary: ShallowRef<UrlSummary | null>): Promise<void> {
  await afterNextFrame()
  const language = readStored('lang') ?? navigator.language
  const query = urlQuery({ url: withSummary(new URL(page)), lang: language === 'ja-KS' ? 'ja-JP' : language })
  try {
    summary.value = await inTurn(() => requestSummary(query))
  }
  catch {
    // Whoever is drawn later tries again.
    summaries.delete(page)
  }
}

async function requestSummary(query: string): Promise<UrlSummary | null> {
  const summary: UrlSummary = await askOwnHost(`/url?${query}`)
  return summary.url == null ? null : summary
}

/** The music pages say nothing about themselves; the same video's main page does. */
function withSummary(page: URL): string {
  if (page.host === 'music.youtube.com' && /^\/(?:watch|channel)/.test(page.pathname))
    page.host = 'www.youtube.com'
  return page.href
}
