import type { DirectiveBinding, ObjectDirective, Ref } from 'vue'
import type { UserLite } from '@/core/api/records/user'
import { openPopup } from '@/core/popups/popupLayer'
import { HoverPopup, isScripted } from '../HoverPopup'
import { atFirstTouch } from '../pointerWatch'

const attribute = 'data-user-preview'

class UserPreview extends HoverPopup {
  private isRead = false

  constructor(element: HTMLElement) {
    super(element, 500)
  }

  override enter(event: PointerEvent) {
    // A finger that rests there means something else.
    if (event.pointerType !== 'touch')
      super.enter(event)
  }

  override detach() {
    super.detach(this.isRead)
  }

  protected open(showing: Ref<boolean>) {
    const q = this.element.getAttribute(attribute)
    if (!q || isScripted(this.element))
      return
    openPopup('OvUserPreview', { showing, q, source: this.element }, {
      mouseover: () => {
        this.isRead = true
        this.stay()
      },
      mouseleave: () => {
        this.isRead = false
        this.leave()
      },
    }, 'closed')
  }
}

const previews = new WeakMap<HTMLElement, UserPreview>()
atFirstTouch(attribute, element => previews.set(element, new UserPreview(element)))

type Value = UserLite | string | null | undefined

/**
 * A card about a user (record, id, or handle with its at sign) when the pointer rests on the element.
 * What is drawn without a template bears the attribute itself, with the id or handle.
 */
export const vUserPreview: ObjectDirective<HTMLElement, Value> = {
  mounted: mark,
  updated: mark,
  unmounted: element => previews.get(element)?.detach(),
}

function mark(element: HTMLElement, { value }: DirectiveBinding<Value>) {
  const user = typeof value === 'string' ? value : value?.id
  if (user)
    element.setAttribute(attribute, user)
  else
    element.removeAttribute(attribute)
}
