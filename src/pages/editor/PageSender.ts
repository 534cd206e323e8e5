import type { PageDocument, PageSettings } from '@/core/api/records/page'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { Unanswered } from '@/core/drafts/Unanswered'
import { readPageDocument } from '../readPageDocument'
import { settingsOf, trimmed } from './pageSettings'

export const isSent = (settings: PageSettings, page: PageDocument): boolean => JSON.stringify(settingsOf(page)) === JSON.stringify(trimmed(settings))

/** Sends what was edited to the server, and knows it again there when no answer came. */
export class PageSender {
  private readonly unanswered = new Unanswered<PageSettings>()

  /** Whether it was sent from here that the Page is as it is. */
  hasMade(page: PageDocument): boolean {
    return this.unanswered.things.some(settings => isSent(settings, page))
  }

  async update(pageId: string, settings: PageSettings): Promise<void> {
    await this.unanswered.send(settings, () => apiRequest('pages/update', { pageId, ...settings }))
  }

  async create(settings: PageSettings): Promise<PageDocument> {
    try {
      return await this.unanswered.send(settings, () => apiRequest('pages/create', settings))
    }
    catch (error) {
      // The Page that has the name already may be the very one, from the try before.
      const namesake = isAPIError(error) && error.code === 'NAME_ALREADY_EXISTS' && await this.findOwn(settings.name)
      if (!namesake || !this.hasMade(namesake))
        throw error
      if (isSent(settings, namesake))
        return namesake
      await this.update(namesake.id, settings)
      return await this.findOwn(settings.name) ?? namesake
    }
  }

  private findOwn(name: string): Promise<PageDocument | undefined> {
    return apiRequest('pages/show', { username: $i!.username, name }).then(readPageDocument, () => undefined)
  }
}
