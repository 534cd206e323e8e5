import { askOwnHost } from '@/core/api/askOwnHost'
import { shuffled } from '@/core/lists'
import { safeWebAddress } from '@/core/text/links'
import { urlQuery } from '@/core/text/query'
import { useRefreshed } from '@/core/useRefreshed'

export interface FeedItem {
  title: string
  /** absent when the feed names no page on the web */
  link?: string
}

export async function fetchFeed(url: string): Promise<FeedItem[]> {
  const { items } = await askOwnHost(`/api/fetch-rss?${urlQuery({ url })}`)
  // What stands there is up to whoever writes the feed.
  return (Array.isArray(items) ? items : []).map(item => ({ title: String(item?.title ?? item?.link ?? ''), link: safeWebAddress(item?.link) }))
}

/** A feed that is fetched again and again. */
export function useFeed({ url, period, isShuffled = () => false }: { url: () => string | null | undefined, period: number, isShuffled?: () => boolean }) {
  return useRefreshed(async (url: string) => {
    const items = await fetchFeed(url)
    return isShuffled() ? shuffled(items) : items
  }, period, url)
}
