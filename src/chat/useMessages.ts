import type { MessageNews } from './messageList'
import type { MessagingMessage } from '@/core/api/records/messaging'
import { readonly, ref, shallowRef } from 'vue'
import { useRuns } from '@/core/useRuns'
import { oldestFirst, withNews, withOlder } from './messageList'

/** Asks the server for messages, newest first. */
export type AskMessages = (page: { limit: number, untilId?: string }) => Promise<MessagingMessage[]>

const firstPage = 50
const olderPage = 30
const longestPause = 30_000

/**
 * The loaded part of a conversation, oldest message first, without gaps. The stream tells what is new while it's
 * connected; what it may not have told is asked for.
 */
export function useMessages(ask: AskMessages, somebodyLooks: () => Promise<void>) {
  const messages = shallowRef<readonly MessagingMessage[]>([])
  /** the newest ones have been there once */
  const isLoaded = ref(false)
  const canLoadMore = ref(false)
  const loadingMore = ref(false)
  const catchUps = useRuns()
  /** Older messages belong in front of what was there when they were asked for. */
  const beginnings = useRuns()

  let isLive = false
  /** Behind this id messages may be missing; an empty one stands for the beginning. */
  let gapAfter: string | undefined = ''
  const newestId = () => messages.value.at(-1)?.id ?? ''

  /** An answer may be older than news that have come meanwhile: each request collects them, to tell them again. */
  const newsOfRequests = new Set<MessageNews[]>()

  function hear(news: MessageNews): void {
    messages.value = withNews(messages.value, news)
    newsOfRequests.forEach(collected => collected.push(news))
  }

  async function collectNews<T>(request: (news: MessageNews[]) => Promise<T>): Promise<T> {
    const news: MessageNews[] = []
    newsOfRequests.add(news)
    try {
      return await request(news)
    }
    finally {
      newsOfRequests.delete(news)
    }
  }

  /** The server takes what it lists as read. */
  const askOnceSeen = (isLate: () => boolean): AskMessages => async (page) => {
    await somebodyLooks()
    return isLate() ? [] : ask(page)
  }

  /** Asks for the newest page, and on until it reaches what is held. */
  const takeNewest = (isLate: () => boolean, ask: AskMessages) => collectNews(async (news) => {
    const reach = gapAfter ?? newestId()
    const answer: MessagingMessage[] = []
    let isWhole = false
    const isReached = () => isWhole || !reach || answer[0]!.id <= reach
    do {
      const page = oldestFirst(await ask({ limit: firstPage, ...(answer.length ? { untilId: answer[0]!.id } : {}) }))
      if (isLate())
        return
      answer.unshift(...page)
      isWhole = page.length < firstPage
    } while (!isReached())

    // What the answer's span no longer has was deleted.
    const before = isWhole ? [] : messages.value.filter(({ id }) => id <= reach && id < answer[0]!.id)
    if (!before.length) {
      beginnings.begin()
      canLoadMore.value = !isWhole
    }
    messages.value = news.reduce(withNews, [...before, ...answer] as readonly MessagingMessage[])
    gapAfter = isLive ? undefined : newestId()
    isLoaded.value = true
  })

  /** A single try, for whoever waits. When that fails, catching up brings the messages. */
  async function loadFirst(): Promise<void> {
    const isLate = catchUps.begin()
    await takeNewest(isLate, askOnceSeen(isLate)).catch(error => console.warn('The messages could not be loaded:', error))
  }

  /** Fills the gap behind the messages held. Each of its pages is tried until it comes. */
  async function catchUp(): Promise<void> {
    const isLate = catchUps.begin()
    await takeNewest(isLate, async (page) => {
      for (let pause = 1000; !isLate(); pause = Math.min(2 * pause, longestPause)) {
        try {
          return await askOnceSeen(isLate)(page)
        }
        catch (error) {
          console.warn('New messages could not be loaded:', error)
        }
        await new Promise(resolve => setTimeout(resolve, pause))
      }
      return []
    })
  }

  async function loadMore(): Promise<void> {
    const oldest = messages.value[0]?.id
    if (!canLoadMore.value || loadingMore.value || !oldest)
      return
    const isLate = beginnings.join()
    loadingMore.value = true
    try {
      await collectNews(async (news) => {
        const page = await ask({ limit: olderPage, untilId: oldest })
        if (isLate())
          return
        messages.value = news.reduce(withNews, withOlder(messages.value, page))
        canLoadMore.value = page.length === olderPage
      })
    }
    catch (error) {
      console.warn('Older messages could not be loaded:', error)
    }
    loadingMore.value = false
  }

  return {
    messages,
    isLoaded: readonly(isLoaded),
    canLoadMore: readonly(canLoadMore),
    loadingMore: readonly(loadingMore),
    loadFirst,
    catchUp,
    loadMore,
    hear,
    /** From now on the stream tells of everything; what came before it has to be asked for. */
    connected(): void {
      isLive = true
    },
    disconnected(): void {
      isLive = false
      gapAfter ??= newestId()
      catchUps.begin()
    },
    /** Nobody looks: a further try would mark messages as read. */
    rest: () => void catchUps.begin(),
  }
}
