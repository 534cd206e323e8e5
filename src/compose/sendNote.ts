import type { NoteDraftBody } from '@/core/api/endpoints/notes'
import type { UserLite } from '@/core/api/records/user'
import { belongsHere, findStoredAccount } from '@/core/account/storedAccounts'
import { apiRequest } from '@/core/api/request'
import { finishBeforeReload } from '@/core/client'
import { i18n } from '@/locales/i18n'
import { takeCountsFrom } from '@/notes/card/live/useNoteCapture'
import { notePostInterruptors } from '@/plugins/pluginHooks'

/** A note as it's sent, once the plugins have had their say. */
export async function rewrittenByPlugins(body: NoteDraftBody): Promise<NoteDraftBody> {
  for (const { handler } of notePostInterruptors)
    body = await handler(body)
  return body
}

/** Posts a note, with the credential of another account if one is given. Gives its id. */
export async function sendNote(body: NoteDraftBody, credential?: string): Promise<string> {
  const request = apiRequest('notes/create', body, credential)
  finishBeforeReload(request)
  const { createdNote } = await request
  takeCountsFrom(createdNote)
  return createdNote.id
}

/** That of another account than the signed-in one. Under another name, or to a server that didn't give it, nothing goes out. */
export async function credentialOf(account: UserLite | null): Promise<string | undefined> {
  if (!account)
    return undefined
  const stored = await findStoredAccount(account.id)
  if (!stored || !belongsHere(stored))
    throw new Error(i18n.ts.failedToFetchAccountInformation)
  return stored.token
}
