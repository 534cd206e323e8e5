import type { Note } from '@/core/api/records/note'
import type { Router } from '@/core/router/Router'
import { shallowReactive } from 'vue'
import { isShareAvailable, shareContent } from '@/core/platform/share'
import { openInSystemBrowser } from '@/core/platform/systemBrowser'
import { askConfirm, showToast } from '@/core/popups/dialogs'
import { stepBelow } from '@/core/router/layers'
import { mainRouter } from '@/core/router/mainRouter'
import { copyTextToClipboard } from '@/core/text/clipboard'
import { safeWebAddress } from '@/core/text/links'
import { plain } from '@/core/text/plain'
import { i18n } from '@/locales/i18n'

export interface InAppBrowserState {
  isOpen: boolean
  url: string | null
  /** the note that the address was opened from: it stays in reach below the page */
  note: Note | null
  /** what the post form over the page writes */
  composerMode: 'reply' | 'quote' | null
}

const closed: InAppBrowserState = { isOpen: false, url: null, note: null, composerMode: null }

export class InAppBrowserService {
  private readonly state = shallowReactive({ ...closed })
  private navHookBelow: Router['navHook'] = null
  private isWarning = false

  getState(): InAppBrowserState {
    return this.state
  }

  /**
   * Of a double click, the first half asks. The dialog draws markup, and the address must stand there as it is: what would
   * turn its letters around is written out.
   */
  async showLinkWarning(url: string): Promise<boolean> {
    if (this.isWarning)
      return false
    this.isWarning = true
    const { canceled } = await askConfirm({
      type: 'warning',
      title: i18n.ts._browser.warningTitle,
      text: i18n.t('_browser.warning', { url: plain(url.replace(/\p{Bidi_Control}/gu, encodeURIComponent)) }),
    }).finally(() => this.isWarning = false)
    return !canceled
  }

  openUrl(address: string, note: Note | null = null): void {
    const url = safeWebAddress(address)
    if (!url)
      return
    // A page of this origin could reach into the app.
    if (new URL(url).origin === location.origin)
      return void openInSystemBrowser(url)
    if (!this.state.isOpen)
      this.followRouter()
    Object.assign(this.state, { isOpen: true, url, note, composerMode: null })
  }

  /** Resolves when the history is back at the page below. */
  closeBrowser(): Promise<void> {
    if (!this.state.isOpen)
      return Promise.resolve()
    const isBelow = stepBelow(this.hide)
    this.hide()
    return isBelow
  }

  copyUrl(): void {
    if (this.state.url && copyTextToClipboard(this.state.url))
      showToast(i18n.ts._browser.linkCopied)
  }

  shareUrl(): void {
    if (this.state.url && isShareAvailable())
      shareContent({ title: i18n.ts._browser.shareTitle, text: i18n.ts._browser.shareText, url: this.state.url })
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

  private followRouter(): void {
    this.navHookBelow = mainRouter.navHook
    mainRouter.navHook = this.makeWay
    mainRouter.on('same', this.closeBrowser, this)
  }

  /** For when the history is back at the page below already. */
  readonly hide = (): void => {
    Object.assign(this.state, closed)
    mainRouter.navHook = this.navHookBelow
    mainRouter.off('same', this.closeBrowser, this)
  }

  /** A page of the app that is opened from here would lie below: the browser goes first, and its history entry with it. */
  private readonly makeWay: NonNullable<Router['navHook']> = (path, flag) => {
    this.closeBrowser().then(() => mainRouter.push(path, flag))
    return true
  }
}

/** Shows pages from outside above the app; `OvInAppBrowser` draws it. */
export const inAppBrowser = new InAppBrowserService()
