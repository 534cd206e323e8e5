import type { Ref } from 'vue'
import { ref } from 'vue'
import { atFirstTouch, watchPointer } from './pointerWatch'

/** A popup that comes when the pointer rests on an element, and goes with the pointer or the element. */
export abstract class HoverPopup {
  private showing: Ref<boolean> | null = null
  private timer: number | undefined
  private checkTimer: number | undefined
  private readonly unwatch: () => void

  /** The pointer has to rest there, or elsewhere, for `delay` milliseconds. */
  constructor(protected readonly element: HTMLElement, private readonly delay: number) {
    this.unwatch = watchPointer(element, this)
  }

  /** Has to show something until the ref turns false. */
  protected abstract open(showing: Ref<boolean>): void

  enter(_event?: PointerEvent): void {
    this.schedule(this.appear)
  }

  leave(): void {
    this.schedule(this.close)
  }

  click(): void {
    this.close()
  }

  /** For when the element goes. Somebody who is reading the popup keeps it until the pointer leaves it, too. */
  detach(isRead = false): void {
    this.unwatch()
    clearInterval(this.checkTimer)
    if (!isRead)
      this.close()
  }

  /** The pointer is back before the popup went. */
  protected stay(): void {
    clearTimeout(this.timer)
  }

  private schedule(action: () => void): void {
    clearTimeout(this.timer)
    this.timer = window.setTimeout(action, this.delay)
  }

  private appear = (): void => {
    if (this.showing || !this.element.isConnected)
      return
    this.showing = ref(true)
    this.open(this.showing)
    // A page that goes into the cache takes the element along, and says nothing.
    this.checkTimer = window.setInterval(() => {
      if (!this.element.isConnected)
        this.close()
    }, 1000)
  }

  protected close = (): void => {
    clearTimeout(this.timer)
    clearInterval(this.checkTimer)
    if (this.showing)
      this.showing.value = false
    this.showing = null
  }
}

/**
 * Whether a stranger's script has a say in what stands there. Nothing of it is looked up: an address or a handle with
 * the reader's name in it would tell its host who reads.
 */
export const isScripted = (element: HTMLElement): boolean => element.closest('[data-scripted]') !== null

/** It covers what stands around its element, and so doesn't linger. */
export class RestPopup extends HoverPopup {
  constructor(element: HTMLElement, delay: number, private readonly show: (showing: Ref<boolean>, element: HTMLElement) => void) {
    super(element, delay)
  }

  override leave(): void {
    this.close()
  }

  protected open(showing: Ref<boolean>): void {
    this.show(showing, this.element)
  }
}

/**
 * Opens something about any element that bears the attribute while the pointer rests there.
 * For what stands on a page by the hundred: nothing is made for an element before its first touch.
 */
export function popupAtRest(attribute: string, delay: number, show: (showing: Ref<boolean>, element: HTMLElement) => void): void {
  atFirstTouch(attribute, element => new RestPopup(element, delay, show))
}
