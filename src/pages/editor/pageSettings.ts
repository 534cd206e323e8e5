import type { PageBlock, PageDocument, PageSettings } from '@/core/api/records/page'
import { v4 as uuid } from 'uuid'
import { newBlock } from './blocks'

export function newSettings(): PageSettings {
  return {
    title: '',
    name: String(Date.now()),
    summary: null,
    font: 'sans-serif',
    script: '',
    content: [newBlock('text')],
    variables: [],
    alignCenter: false,
    hideTitleWhenPinned: false,
    isPublic: true,
    eyeCatchingImageId: null,
  }
}

/** What can be changed of a Page, as a copy. */
export function settingsOf({ title, name, summary, font, script, content, variables, alignCenter, hideTitleWhenPinned, isPublic, eyeCatchingImageId }: PageDocument): PageSettings {
  const settings = { title, name, summary, font, script, content, variables, alignCenter, hideTitleWhenPinned, isPublic, eyeCatchingImageId }
  return withOwnIds(structuredClone(settings))
}

/** The editor tells blocks and variables apart by their ids, and strangers' may lack them. */
function withOwnIds(settings: PageSettings): PageSettings {
  const taken = new Set<string>()
  const claim = (item: { id: string }) => {
    if (!item.id || taken.has(item.id))
      item.id = uuid()
    taken.add(item.id)
  }
  const claimAll = (blocks: PageBlock[]) => blocks.forEach((block) => {
    claim(block)
    if ('children' in block)
      claimAll(block.children ?? [])
  })
  claimAll(settings.content)
  settings.variables.forEach(claim)
  return settings
}

/** As the server gets it. */
export function trimmed(settings: PageSettings): PageSettings {
  return { ...settings, title: settings.title.trim(), name: settings.name.trim() }
}
