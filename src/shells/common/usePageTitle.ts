import type { ComputedRef } from 'vue'
import type { PageMetadata, PageMetadataRef } from '@/core/router/pageMetadata'
import { computed, shallowRef, watch } from 'vue'
import { setPageMetadataReceiver } from '@/core/router/pageMetadata'

/** For a layout: what the shown page says about itself. The window's title follows it, also when the page changes it later. */
export function usePageTitle(): ComputedRef<PageMetadata | null | undefined> {
  const received = shallowRef<{ reference: PageMetadataRef }>()
  setPageMetadataReceiver(reference => received.value = { reference })

  const metadata = computed(() => received.value?.reference.value)
  watch(() => metadata.value?.title, (title) => {
    if (title)
      document.title = `${title} | Pruffo`
  }, { immediate: true })
  return metadata
}
