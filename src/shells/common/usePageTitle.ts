import type { ComputedRef } from 'vue'
import type { PageMetadata } from '@/core/router/pageMetadata'
import { watch } from 'vue'
import { announce } from '@/core/announce'
import { useShownPageMetadata } from '@/core/router/pageMetadata'
import { withoutEmojiCodes } from '@/ui/emoji/emojiText'

/** For a layout: lets the title of the browser's window follow the page. */
export function usePageTitle(): ComputedRef<PageMetadata | null | undefined> {
  const metadata = useShownPageMetadata()
  watch(() => withoutEmojiCodes(metadata.value?.title ?? ''), (title) => {
    if (!title)
      return
    document.title = `${title} | Pruffo`
    announce(title)
  })
  return metadata
}
