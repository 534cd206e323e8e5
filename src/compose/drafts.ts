import type { NoteContent } from './noteContent'
import { $i } from '@/core/account/account'
import { readStored, writeStored } from '@/core/storage'

/** Older drafts have no recipients and no quote. */
type StoredContent = Omit<NoteContent, 'recipients' | 'quoteId'> & Partial<NoteContent>
type Drafts = Record<string, { updatedAt: string, data: StoredContent } | undefined>

const storedKey = `drafts:${$i?.id}` as const

/** Those for which the device has no room last as long as the page. */
let unstored: Drafts = {}

/** There can be several for one purpose, from several windows. Older drafts bear the purpose alone. */
export const newDraftKey = (purpose: string) => `${purpose}#${Math.random()}`
export const purposeOfKey = (key: string) => key.split('#')[0]!

function readDrafts(): Drafts {
  const drafts = readStored(storedKey) as Drafts | undefined
  return { ...drafts && typeof drafts === 'object' ? drafts : {}, ...unstored }
}

export function readDraft(key: string): StoredContent | undefined {
  const drafts = readDrafts()
  const draft = Object.hasOwn(drafts, key) ? drafts[key]?.data : undefined
  return draft && { ...draft, text: draft.text ?? '', files: (draft.files ?? []).filter(Boolean) }
}

/** The drafts for a purpose, the newest first, and emptied ones last. */
export function draftKeys(purpose: string): string[] {
  const drafts = Object.entries(readDrafts()).filter(([key, draft]) => draft && purposeOfKey(key) === purpose)
  const rank = ([, draft]: typeof drafts[number]) => (isEmpty(draft!.data) ? ' ' : '+') + draft!.updatedAt
  return drafts.sort((a, b) => rank(a) < rank(b) ? 1 : -1).map(([key]) => key)
}

function isEmpty({ text, files, poll, cw, quoteId }: StoredContent): boolean {
  return !text?.trim() && !files?.length && !poll && !cw && !quoteId
}

/** Tells whether it will outlast the page. */
export function writeDraft(key: string, data: NoteContent): boolean {
  const draft = { updatedAt: new Date().toISOString(), data: { ...data } }
  const isStored = writeStored(storedKey, { ...readDrafts(), [key]: draft })
  unstored = isStored ? {} : { ...unstored, [key]: draft }
  return isStored
}

export function deleteDraft(key: string): void {
  delete unstored[key]
  const { [key]: _, ...others } = readDrafts()
  writeStored(storedKey, others)
}

/** An emptied draft isn't worth keeping while there is another for its purpose. */
export function tidyDraft(key: string): void {
  const draft = readDraft(key)
  if (draft && isEmpty(draft) && draftKeys(purposeOfKey(key)).length > 1)
    deleteDraft(key)
}
