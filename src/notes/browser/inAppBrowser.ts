import type { Note } from '@/core/api/records/note'
import { shallowReactive } from 'vue'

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

  openUrl(url: string, note: Note | null = null, _noteElement?: HTMLElement | null): void {
    Object.assign(this.state, { isOpen: true, url, note })
  }

  closeBrowser(): void {
    Object.assign(this.state, { isOpen: false, url: null, note: null })
  }
}

/** Shows pages from outside above the app; `OvInAppBrowser` draws it. */
export const inAppBrowser = new InAppBrowserService()
