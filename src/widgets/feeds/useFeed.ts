import { shallowRef, watch } from 'vue'
import { askOwnHost } from '@/core/api/askOwnHost'
import { safeWebAddress } from '@/core/text/links'
import { urlQuery } from '@/core/text/query'
import { useInterval } from '@/core/useInterval'
import { shuffled } from './shuffled'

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

/** A feed that is fetched again and again. Without an address nothing is asked. */
export function useFeed({ url, period, isShuffled = () => false }: { url: () => string | null | undefined, period: number, isShuffled?: () => boolean }) {
  /** absent until the first answer */
  const items = shallowRef<FeedItem[]>()

  async function load(): Promise<void> {
    const asked = url()
    if (!asked)
      return
    try {
      const answer = await fetchFeed(asked)
      if (url() === asked)
        items.value = isShuffled() ? shuffled(answer) : answer
    }
    catch (error) {
      console.warn('The feed could not be fetched:', error)
    }
  }

  useInterval(load, period, { immediate: true, afterMounted: true })
  watch(url, () => {
    items.value = undefined
    void load()
  })
  return items
}
