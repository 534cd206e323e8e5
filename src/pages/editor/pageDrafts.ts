import type { PageDraft } from '@/core/storage'
import { $i } from '@/core/account/account'
import { readStored, removeStored, writeStored } from '@/core/storage'

/** Those for which the device has no room last as long as the window. */
const unstored = new Map<string, PageDraft>()

const keyOf = (address: string) => `pageDraft:${address}:${$i?.id}` as const

export function readPageDraft(address: string): PageDraft | undefined {
  return unstored.get(address) ?? readStored(keyOf(address))
}

export function writePageDraft(address: string, draft: PageDraft): void {
  if (writeStored(keyOf(address), draft))
    unstored.delete(address)
  else
    unstored.set(address, JSON.parse(JSON.stringify(draft)))
}

export function deletePageDraft(address: string): void {
  unstored.delete(address)
  removeStored(keyOf(address))
}
