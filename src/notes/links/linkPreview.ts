import type { Ref } from 'vue'
import { HoverPopup } from '@/core/input/HoverPopup'
import { atFirstTouch } from '@/core/input/pointerWatch'
import { openPopup } from '@/core/popups/popupLayer'

const attribute = 'data-link-preview'

/** Shows what the address in the attribute leads to while the pointer rests on the link. */
class LinkPreview extends HoverPopup {
  // It covers what stands around the link: it doesn't linger.
  override leave() {
    this.close()
  }

  protected open(showing: Ref<boolean>) {
    const url = this.element.getAttribute(attribute)
    if (url)
      openPopup(() => import('./OvUrlPreviewPopup.vue'), { showing, url, source: this.element }, {}, 'closed')
  }
}

atFirstTouch(attribute, element => new LinkPreview(element, 300))
