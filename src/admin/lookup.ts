/*
 * Lets the staff find a user, a note, a file or an instance by typing what they know of it. Each
 * lookup asks for a text, ends quietly when there is none, and otherwise opens what was found.
 * Where the server is asked, a waiting dialog runs meanwhile, and failures are told there, which
 * is why the promises' own rejections are swallowed at the end.
 */
import type { Result } from '@/core/api/endpoints'
import { apiRequest, isAPIError } from '@/core/api/request'
import { askText, openPopupMenu, runWithWaitingDialog, showAlert, showError } from '@/core/popups/dialogs'
import { mainRouter } from '@/core/router/mainRouter'
import { openPageWindow } from '@/core/router/pageWindows'
import { parseAcct } from '@/core/text/acct'
import { hostOf } from '@/core/text/hostOf'
import { i18n } from '@/locales/i18n'

/** Finds one thing by its name, id or address. */
export function openLookupMenu(event: MouseEvent): void {
  openPopupMenu([
    { text: i18n.ts.user, icon: 'ph-user-bold ph-lg', action: lookupUser },
    { text: i18n.ts.note, icon: 'ph-pencil-bold ph-lg', action: lookupNote },
    { text: i18n.ts.file, icon: 'ph-cloud-bold ph-lg', action: lookupFile },
    { text: i18n.ts.instance, icon: 'ph-planet-bold ph-lg', action: lookupInstance },
  ], event.currentTarget)
}

/**
 * Cancelling, an empty field and mere spaces all give undefined, so callers have one case to
 * check.
 */
async function ask(title: string): Promise<string | undefined> {
  const { canceled, result } = await askText({ title, type: 'search' })
  return canceled ? undefined : result?.trim() || undefined
}

const tellOfNothing = (text: string = i18n.ts.notFound) => void showAlert({ type: 'error', text })

/** By handle or id: whoever is found under either opens at once. */
export async function lookupUser(): Promise<void> {
  const text = await ask(i18n.ts.usernameOrUserId)
  if (!text)
    return
  // A text such as "mira" may be a handle or an id, so both requests leave at once. Each opens its
  // own window, and the first success ends the waiting.
  const lookups = [parseAcct(text), { userId: text }].map(async (params) => {
    const { id } = await apiRequest('users/show', params)
    openPageWindow(`/user-info/${id}`)
  })
  runWithWaitingDialog(Promise.any(lookups), () => {}, (failure) => {
    // That there is nobody of this name says nothing new; that the server failed does.
    const [byName] = (failure as AggregateError).errors
    // AggregateError keeps the order of the promises, not of their failures, so the first error
    // belongs to the handle.
    if (byName?.code !== 'NO_SUCH_USER')
      showError(byName)
    else
      tellOfNothing(i18n.ts.noSuchUser)
  }).catch(() => {})
}

async function lookupNote(): Promise<void> {
  const text = await ask(i18n.ts.note)
  if (!text)
    return
  // Without "://" the text is taken for an id and the note's page opens without a request first.
  if (!text.includes('://'))
    return mainRouter.push(`/notes/${encodeURIComponent(text)}`)
  // An address can also lead to something else, such as a user; that counts as not found here.
  const open = ({ type, object }: Result<'ap/show'>) => type === 'Note' ? mainRouter.push(`/notes/${object.id}`) : tellOfNothing()
  runWithWaitingDialog(apiRequest('ap/show', { uri: text }), open, undefined, i18n.ts.fetchingAsApObject).catch(() => {})
}

/** The file's id or address. */
export async function lookupFile(): Promise<void> {
  const text = await ask(i18n.ts.fileIdOrUrl)
  if (!text)
    return
  // Only http and https make the text an address; anything else is sent as an id.
  runWithWaitingDialog(
    apiRequest('admin/drive/show-file', /^https?:\/\//.test(text) ? { url: text } : { fileId: text }),
    ({ id }) => openPageWindow(`/admin/file/${id}`),
    error => (error as { code?: string }).code === 'NO_SUCH_FILE' ? tellOfNothing() : showError(error),
  ).catch(() => {})
}

async function lookupInstance(): Promise<void> {
  const text = await ask(i18n.ts.host)
  if (!text)
    return
  // Any answer of the API that is an error counts as an unknown instance; other failures, such as
  // a lost connection, are shown as they are.
  runWithWaitingDialog(
    apiRequest('federation/show-instance', { host: hostOf(text) }),
    ({ host }) => mainRouter.push(`/instance-info/${encodeURIComponent(host)}`),
    error => isAPIError(error) ? tellOfNothing() : showError(error),
  ).catch(() => {})
}
