import { popupAtRest } from '@/core/input/HoverPopup'
import { openPopup } from '@/core/popups/popupLayer'

const attribute = 'data-link-preview'

// What the address in the attribute leads to. Where a stranger's script has a say in addresses, it stays unasked: one
// with the reader's name in it would tell its host who reads.
popupAtRest(attribute, 300, (showing, source) => {
  const url = source.getAttribute(attribute)
  if (url && !source.closest('[data-scripted]'))
    openPopup(() => import('./OvUrlPreviewPopup.vue'), { showing, url, source }, {}, 'closed')
})
