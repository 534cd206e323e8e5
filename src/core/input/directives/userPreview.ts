import type { ObjectDirective, Ref } from 'vue'
import type { UserLite } from '@/core/api/records/user'
import { ref } from 'vue'
import { openPopup } from '@/core/popups/popupLayer'
import { watchPointer } from '../pointerWatch'

const delay = 500

class UserPreview {
  private showing: Ref<boolean> | null = null
  private isPointed = false
  private timer: number | undefined
  private checkTimer: number | undefined
  private readonly unwatch: () => void

  constructor(private readonly element: HTMLElement, public user: UserLite | string) {
    this.unwatch = watchPointer(element, this)
  }

  enter({ pointerType }: PointerEvent) {
    // A finger that rests there means something else.
    if (pointerType !== 'touch')
      this.schedule(this.show)
  }

  leave() {
    this.schedule(this.close)
  }

  click() {
    this.close()
  }

  detach() {
    this.unwatch()
    clearInterval(this.checkTimer)
    // Somebody who is reading the preview keeps it until the pointer leaves it.
    if (!this.isPointed)
      this.close()
  }

  private schedule(action: () => void) {
    clearTimeout(this.timer)
    this.timer = window.setTimeout(action, delay)
  }

  private show = () => {
    if (this.showing || !this.element.isConnected)
      return
    const showing = this.showing = ref(true)
    openPopup(() => import('@/users/OvUserPreview.vue'), { showing, q: typeof this.user === 'string' ? this.user : this.user.id, source: this.element }, {
      mouseover: () => {
        this.isPointed = true
        clearTimeout(this.timer)
      },
      mouseleave: () => {
        this.isPointed = false
        this.leave()
      },
    }, 'closed')
    this.checkTimer = window.setInterval(() => {
      if (!this.element.isConnected)
        this.close()
    }, 1000)
  }

  private close = () => {
    clearTimeout(this.timer)
    clearInterval(this.checkTimer)
    if (this.showing)
      this.showing.value = false
    this.showing = null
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
