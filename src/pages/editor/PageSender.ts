import type { PageDocument, PageSettings } from '@/core/api/records/page'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { readPageDocument } from '../readPageDocument'
import { settingsOf, trimmed } from './pageSettings'

export const holds = (page: PageDocument, settings: PageSettings): boolean => JSON.stringify(settingsOf(page)) === JSON.stringify(trimmed(settings))

/** Sends what was edited to the server, and remembers what got no answer: it may have arrived all the same. */
export class PageSender {
  private unanswered: PageSettings | undefined

  /** Whether it was sent from here that the Page is as it is. */
  hasMade(page: PageDocument): boolean {
    return !!this.unanswered && holds(page, this.unanswered)
  }

  async update(pageId: string, settings: PageSettings): Promise<void> {
    await this.awaitAnswer(settings, apiRequest('pages/update', { pageId, ...settings }))
  }

  async create(settings: PageSettings): Promise<PageDocument> {
    try {
      return await this.awaitAnswer(settings, apiRequest('pages/create', settings))
    }
    catch (error) {
      // The Page that has the name already may be the very one, from the try before.
      const isTaken = this.unanswered && isAPIError(error) && error.code === 'NAME_ALREADY_EXISTS'
      const namesake = isTaken && await this.findOwn(settings.name)
      if (!namesake || !holds(namesake, settings))
        throw error
      return namesake
    }
  }

  private findOwn(name: string): Promise<PageDocument | undefined> {
    return apiRequest('pages/show', { username: $i!.username, name }).then(readPageDocument, () => undefined)
  }

  private async awaitAnswer<T>(settings: PageSettings, request: Promise<T>): Promise<T> {
    try {
      return await request
    }
    catch (error) {
      if (!isAPIError(error))
        this.unanswered = settings
      throw error
    }
  }
}
