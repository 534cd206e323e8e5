import { isScripted, popupAtRest } from '@/core/input/HoverPopup'
import { openPopup } from '@/core/popups/popupLayer'

const attribute = 'data-link-preview'

// What the address in the attribute leads to.
popupAtRest(attribute, 300, (showing, source) => {
  const url = source.getAttribute(attribute)
  if (url && !isScripted(source))
    openPopup(() => import('./OvUrlPreviewPopup.vue'), { showing, url, source }, {}, 'closed')
})
