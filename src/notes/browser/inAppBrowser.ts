import type { Note } from '@/core/api/records/note'
import { shallowReactive } from 'vue'
import { askConfirm } from '@/core/popups/dialogs'

export interface InAppBrowserState {
  isOpen: boolean
  url: string | null
  /** the note that the address was opened from */
  note: Note | null
}

export class InAppBrowserService {
  private readonly state: InAppBrowserState = shallowReactive({ isOpen: false, url: null, note: null })

  getState(): InAppBrowserState {
    return this.state
  }

  /** The dialog draws markup, and the address must stand there as it is. */
  async showLinkWarning(url: string): Promise<boolean> {
    const { canceled } = await askConfirm({
      type: 'warning',
      title: 'External Link Warning',
      text: `You are about to open an external website:\n\n<plain>${url}</plain>\n\nThis link will open in an in-app browser. Do you want to continue?`,
    })
    return !canceled
  }

  openUrl(url: string, note: Note | null = null, _noteElement?: HTMLElement | null): void {
    Object.assign(this.state, { isOpen: true, url, note })
  }

  closeBrowser(): void {
    Object.assign(this.state, { isOpen: false, url: null, note: null })
  }
}

/** Shows pages from outside above the app; `OvInAppBrowser` draws it. */
export const inAppBrowser = new InAppBrowserService()
