/*
 * Learns of the on-screen keyboard from the platform's events and from the shrinking of the
 * visible window, and pads the body so that the focused field can stay above it. Focus and
 * keyboard may come in either order: each path records its part and asks for an adjustment, which
 * does nothing until both are there. Losing the focus or the keyboard gives the old padding back.
 * Importing the module already builds the shared handler and attaches its listeners.
 */
import { nextTick } from 'vue'
import { controlKeyboard, watchKeyboard } from '../platform/keyboard'
import { isNativePlatform } from '../platform/platform'
import './keyboard.css'

/**
 * Replaces the whole content of the meta element, so it has to name every setting that should hold
 * after the keyboard has been open.
 */
const viewportContent = 'width=device-width, initial-scale=1.0, viewport-fit=cover'

/** px by which the window shrinks when a keyboard opens, and by no lesser cause */
const leastKeyboardHeight = 150
/** px between the field and the keyboard */
const margin = 50

/**
 * Keeps the focused field in sight when a phone's on-screen keyboard opens.
 * Only fields inside an element with the attribute `data-keyboard-resize-enabled` are moved.
 */
export class KeyboardHandler {
  isKeyboardOpen = false
  keyboardHeight = 0
  activeInput: HTMLElement | null = null
  /**
   * The size without a keyboard, against which a resize is measured.
   */
  private originalViewport = { width: 0, height: 0 }
  /** the body's padding before this handler changed it; empty while it hasn't */
  private originalPadding = ''
  private listeners: (() => void)[] = []
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor() {
    document.addEventListener('focusin', this.onFocusIn)
    document.addEventListener('focusout', this.onFocusOut)
    // Elsewhere the focused field is still followed, but nothing here reports a keyboard, so no
    // padding is set.
    if (!isNativePlatform)
      return
    this.originalViewport = visibleSize()
    window.visualViewport?.addEventListener('resize', this.onViewportResize)
    watchKeyboard({ show: this.onShow, hide: this.onHide })
      .catch(error => console.warn('Keyboard setup failed:', error))
  }

  /** Calls the listener whenever the keyboard shows or hides. Returns the function that removes it. */
  addListener(listener: () => void): () => void {
    this.listeners.push(listener)
    return () => {
      // A new array, so a listener that removes itself while all are being called doesn't make the
      // loop skip the next.
      this.listeners = this.listeners.filter(other => other !== listener)
    }
  }

  getKeyboardState() {
    return {
      isOpen: this.isKeyboardOpen,
      height: this.keyboardHeight,
      activeInput: this.activeInput,
      hasActivePadding: this.originalPadding !== '',
    }
  }

  async hideKeyboard(): Promise<void> {
    await controlKeyboard('hide').catch(error => console.warn('Failed to hide keyboard:', error))
  }

  async showKeyboard(): Promise<void> {
    await controlKeyboard('show').catch(error => console.warn('Failed to show keyboard:', error))
  }

  async cleanup(): Promise<void> {
    document.removeEventListener('focusin', this.onFocusIn)
    document.removeEventListener('focusout', this.onFocusOut)
    window.visualViewport?.removeEventListener('resize', this.onViewportResize)
    this.clearPadding()
    this.listeners = []
    await controlKeyboard('removeAllListeners').catch(() => {})
  }

  /**
   * The handlers are arrow functions in fields: they keep `this`, and `cleanup` can remove the
   * very same function.
   */
  private onFocusIn = ({ target }: FocusEvent) => {
    if (!(target instanceof HTMLElement) || !isMovableField(target))
      return
    this.activeInput = target
    this.adjustPaddingForCurrentInput()
  }

  /**
   * Going from field to field passes through here first; `focusin` then asks for the padding anew.
   */
  private onFocusOut = () => {
    this.activeInput = null
    this.clearPadding()
  }

  /**
   * The state is set before the first wait, so a resize in the meantime finds the keyboard open
   * and only corrects its height.
   */
  private onShow = async (height: number) => {
    this.isKeyboardOpen = true
    this.keyboardHeight = height || 0
    document.body.classList.add('keyboard-open')
    await nextTick()
    document.documentElement.style.setProperty('--keyboard-height', `${this.keyboardHeight}px`)
    setViewport(`${viewportContent}, interactive-widget=resizes-content`)
    this.adjustPaddingForCurrentInput()
    this.listeners.forEach(listener => listener())
  }

  private onHide = async () => {
    this.isKeyboardOpen = false
    this.keyboardHeight = 0
    document.body.classList.remove('keyboard-open')
    await nextTick()
    document.documentElement.style.removeProperty('--keyboard-height')
    setViewport(viewportContent)
    this.clearPadding()
    this.listeners.forEach(listener => listener())
  }

  private onViewportResize = () => {
    const size = visibleSize()
    // The phone was turned: that is no keyboard.
    if (size.width !== this.originalViewport.width)
      this.originalViewport = size
    // From 800 px down to 650 is a difference of 150, which isn't a keyboard yet; 649 is.
    const height = this.originalViewport.height - size.height
    if (height <= leastKeyboardHeight) {
      if (this.isKeyboardOpen)
        this.onHide()
    }
    else if (this.isKeyboardOpen) {
      this.keyboardHeight = height
      this.adjustPaddingForCurrentInput()
    }
    else {
      this.onShow(height)
    }
  }

  /**
   * Calls within 50 ms of each other end in one adjustment. Field and keyboard are looked at when
   * the time is up, as either may have gone by then.
   */
  adjustPaddingForCurrentInput(): void {
    // The layout has to settle first.
    clearTimeout(this.timer)
    this.timer = setTimeout(() => {
      const field = this.activeInput
      if (!field || !this.isKeyboardOpen || this.keyboardHeight === 0)
        return
      const { style } = document.body
      // A field that ends at 580 in a window of 600 is visible, but 30 px short of the margin, so
      // it counts as hidden.
      const hidden = field.getBoundingClientRect().bottom - visibleSize().height + margin
      if (hidden > 0) {
        // The present padding takes part in the maximum, so a repeated adjustment doesn't shrink
        // the room already made.
        const padding = Number.parseInt(getComputedStyle(document.body).paddingBottom) || 0
        // Only the first value is kept, or a second adjustment would save the handler's own
        // padding as the original. `0px` stands for none, because an empty string means untouched.
        this.originalPadding ||= style.paddingBottom || '0px'
        style.paddingBottom = `${Math.max(padding, hidden, 0.8 * this.keyboardHeight)}px`
        setTimeout(() => field.scrollIntoView({ behavior: 'smooth', block: 'center' }), 150)
      }
      else {
        this.originalPadding ||= style.paddingBottom || '0px'
        style.paddingBottom = `${Math.min(0.3 * this.keyboardHeight, 100)}px`
      }
    }, 50)
  }

  clearPadding(): void {
    if (this.originalPadding)
      document.body.style.paddingBottom = this.originalPadding
    // Emptied, so that the next adjustment saves the body's padding afresh.
    this.originalPadding = ''
  }
}

function isMovableField(element: HTMLElement): boolean {
  return element.matches('input, textarea, [contenteditable="true"], [role="textbox"]')
    && !!element.closest('[data-keyboard-resize-enabled]')
}

function visibleSize() {
  const viewport = window.visualViewport
  return { width: viewport?.width ?? window.innerWidth, height: viewport?.height ?? window.innerHeight }
}

function setViewport(content: string) {
  document.querySelector('meta[name="viewport"]')?.setAttribute('content', content)
}

export const keyboardHandler = new KeyboardHandler()
