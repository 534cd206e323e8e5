import type { TakenDraft } from './DraftShelf'
import type { Shelf } from './OpenDraft'
import { $i } from '../account/account'
import { isLeaver } from '../storage'
import { tabPrefix } from './leftDrafts'

/**
 * What this tab changes of something that is saved, or says to those who are there now. It outlives a reload, and a phone
 * that drops the tab: weeks later it would only be in others' way.
 */
export class TabShelf<Content extends object> implements Shelf<Content> {
  async open(purpose: string): Promise<TakenDraft<Content>> {
    const key = tabPrefix + purpose
    return { key, content: JSON.parse(sessionStorage.getItem(key) ?? 'null') ?? undefined, letGo() {} }
  }

  write(key: string, content: Content): boolean {
    if (isLeaver($i?.id))
      return true
    try {
      sessionStorage.setItem(key, JSON.stringify(content))
      return true
    }
    catch (error) {
      console.warn('This tab has no room for what isn\'t saved:', error)
      return false
    }
  }

  delete = (key: string): void => sessionStorage.removeItem(key)
}
