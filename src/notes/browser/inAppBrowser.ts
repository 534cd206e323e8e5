import type { Note } from '@/core/api/records/note'
import type { Router } from '@/core/router/Router'
import { shallowReactive } from 'vue'
import { isShareAvailable, shareContent } from '@/core/platform/share'
import { askConfirm, showToast } from '@/core/popups/dialogs'
import { mainRouter } from '@/core/router/mainRouter'
import { copyTextToClipboard } from '@/core/text/clipboard'
import { safeWebAddress } from '@/core/text/links'
import { plain } from '@/core/text/plain'

export interface InAppBrowserState {
  isOpen: boolean
  url: string | null
  /** the note that the address was opened from: it stays in reach below the page */
  note: Note | null
  /** The note's text, and the header with it, give way to the page while that is read downwards. */
  showNoteText: boolean
  /** what the post form over the page writes */
  composerMode: 'reply' | 'quote' | null
}

const closed: InAppBrowserState = { isOpen: false, url: null, note: null, showNoteText: true, composerMode: null }

export class InAppBrowserService {
  private readonly state = shallowReactive({ ...closed })
  /** the history entry of the page below */
  private entryBelow: string | undefined
  private onceBack: (() => void) | undefined
  private navHookBelow: Router['navHook'] = null
  private isWarning = false

  getState(): InAppBrowserState {
    return this.state
  }

  /** Of a double click, the first half asks. The dialog draws markup, and the address must stand there as it is. */
  async showLinkWarning(url: string): Promise<boolean> {
    if (this.isWarning)
      return false
    this.isWarning = true
    const { canceled } = await askConfirm({
      type: 'warning',
      title: 'External Link Warning',
      text: `You are about to open an external website:\n\n${plain(url)}\n\nThis link will open in an in-app browser. Do you want to continue?`,
    }).finally(() => this.isWarning = false)
    return !canceled
  }

  openUrl(address: string, note: Note | null = null): void {
    const url = safeWebAddress(address)
    if (!url)
      return
    if (!this.state.isOpen)
      this.enterHistory()
    Object.assign(this.state, { isOpen: true, url, note, showNoteText: true, composerMode: null })
  }

  /** Resolves when the history is back at the page below. */
  closeBrowser(): Promise<void> {
    if (!this.state.isOpen)
      return Promise.resolve()
    this.hide()
    return new Promise((resolve) => {
      this.onceBack = resolve
      // Links followed inside the frame have entries of their own, which a single step back would undo first.
      if (this.entryBelow)
        navigation.traverseTo(this.entryBelow)
      else
        history.back()
    })
  }

  copyUrl(): void {
    if (this.state.url && copyTextToClipboard(this.state.url))
      showToast('Link copied to clipboard!')
  }

  shareUrl(): void {
    if (this.state.url && isShareAvailable())
      shareContent({ title: 'Share Link', text: 'Check out this link', url: this.state.url })
    else
      this.copyUrl()
  }

  openReplyComposer(): void {
    this.state.composerMode = 'reply'
  }

  openQuoteComposer(): void {
    this.state.composerMode = 'quote'
  }

  closeComposer(): void {
    this.state.composerMode = null
  }

  /** The page below gets a second entry, so that the next Back only closes the browser. */
  private enterHistory(): void {
    this.entryBelow = globalThis.navigation?.currentEntry?.key
    history.pushState(history.state, '')
    window.addEventListener('popstate', this.onBack, { capture: true, once: true })
    this.navHookBelow = mainRouter.navHook
    mainRouter.navHook = this.makeWay
    mainRouter.on('same', this.closeBrowser, this)
  }

  private hide(): void {
    Object.assign(this.state, closed)
    mainRouter.navHook = this.navHookBelow
    mainRouter.off('same', this.closeBrowser, this)
  }

  /** To the router nothing has happened: the page below stays as it is. */
  private readonly onBack = (event: PopStateEvent) => {
    event.stopImmediatePropagation()
    if (this.state.isOpen)
      this.hide()
    this.onceBack?.()
    this.onceBack = undefined
  }

  /** A page of the app that is opened from here would lie below: the browser goes first, and its history entry with it. */
  private readonly makeWay: NonNullable<Router['navHook']> = (path, flag) => {
    this.closeBrowser().then(() => mainRouter.push(path, flag))
    return true
  }
}

/** Shows pages from outside above the app; `OvInAppBrowser` draws it. */
export const inAppBrowser = new InAppBrowserService()
