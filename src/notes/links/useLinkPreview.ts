import { openPopup } from '@/core/popups/popupLayer'
import { useTooltip } from '@/ui/overlays/useTooltip'

/** Shows what a link leads to while the pointer rests on it. */
export function useLinkPreview(link: Parameters<typeof useTooltip>[0], url: () => string): void {
  useTooltip(link, (showing, source) => {
    openPopup(() => import('./OvUrlPreviewPopup.vue'), { showing, url: url(), source }, {}, 'closed')
  })
}
