import type { NoteContent, PostFormProps } from './noteContent'
import { LateSaver } from '@/core/LateSaver'
import { readStored, writeStored } from '@/core/storage'

type Drafts = Record<string, { updatedAt: string, data: NoteContent } | undefined>

/** Forms for the same purpose share a draft. */
export function draftKey({ channel, renote, reply }: PostFormProps): string {
  return (channel ? `channel:${channel.id}` : '')
    + (renote ? `renote:${renote.id}` : reply ? `reply:${reply.id}` : 'note')
}

function readDrafts(): Drafts {
  const drafts = readStored('drafts') as Drafts | undefined
  return drafts && typeof drafts === 'object' ? drafts : {}
}

export function readDraft(key: string): NoteContent | undefined {
  const drafts = readDrafts()
  const draft = Object.hasOwn(drafts, key) ? drafts[key]?.data : undefined
  return draft && { ...draft, text: draft.text ?? '', files: (draft.files ?? []).filter(Boolean) }
}

export function writeDraft(key: string, data: NoteContent): void {
  writeStored('drafts', { ...readDrafts(), [key]: { updatedAt: new Date().toISOString(), data } })
}

function deleteDraft(key: string): void {
  const { [key]: _, ...others } = readDrafts()
  writeStored('drafts', others)
}

/** All drafts are one entry, too big to write with every key press. */
export class DraftSaver extends LateSaver {
  constructor(private readonly key: string, content: () => NoteContent) {
    super(() => writeDraft(key, content()))
  }

  delete(): void {
    this.cancel()
    deleteDraft(this.key)
  }
}
