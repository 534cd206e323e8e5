import type { ComputedRef } from 'vue'
import type { PageMetadata } from '@/core/router/pageMetadata'
import { watch } from 'vue'
import { useShownPageMetadata } from '@/core/router/pageMetadata'

/** For a layout: lets the title of the browser's window follow the page. */
export function usePageTitle(): ComputedRef<PageMetadata | null | undefined> {
  const metadata = useShownPageMetadata()
  watch(metadata, (page) => {
    if (page?.title)
      document.title = `${page.title} | Pruffo`
  })
  return metadata
}
