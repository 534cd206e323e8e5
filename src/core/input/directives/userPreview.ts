import type { ObjectDirective, Ref } from 'vue'
import type { UserLite } from '@/core/api/records/user'
import { openPopup } from '@/core/popups/popupLayer'
import { HoverPopup } from '../HoverPopup'

class UserPreview extends HoverPopup {
  private isRead = false

  constructor(element: HTMLElement, public user: UserLite | string) {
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
    const q = typeof this.user === 'string' ? this.user : this.user.id
    openPopup(() => import('@/users/OvUserPreview.vue'), { showing, q, source: this.element }, {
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

type Value = UserLite | string | null | undefined

/** A card about a user (record, id, or handle with its at sign) when the pointer rests on the element. */
export const vUserPreview: ObjectDirective<HTMLElement, Value> = {
  mounted: (element, { value }) => follow(element, value),
  updated: (element, { value }) => follow(element, value),
  unmounted: element => previews.get(element)?.detach(),
}

function follow(element: HTMLElement, user: Value) {
  const preview = previews.get(element)
  if (user == null)
    return
  if (preview)
    preview.user = user
  else
    previews.set(element, new UserPreview(element, user))
}
