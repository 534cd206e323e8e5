import { apiRequest } from '@/core/api/request'
import { askText, runWithWaitingDialog } from '@/core/popups/dialogs'
import { mainRouter } from '@/core/router/mainRouter'
import { formatAcct } from '@/core/text/acct'
import { i18n } from '@/locales/i18n'

/** Asks for a word, a name or an address, and opens what fits it best. */
export async function quickSearch(): Promise<void> {
  const { canceled, result } = await askText({ title: i18n.ts.search, type: 'search' })
  if (canceled || !result)
    return
  const text = result.trim()
  if (text.startsWith('https://'))
    await openRemote(text)
  else
    mainRouter.push(pathFor(text))
}

/** A sign alone names nobody and no subject: it's searched like any other text. */
export function pathFor(text: string): string {
  if (/^@[^ ]+$/.test(text))
    return `/${text}`
  if (/^#./.test(text))
    return `/tags/${encodeURIComponent(text.slice(1))}`
  return `/search?q=${encodeURIComponent(text)}`
}

/** The server fetches what stands at an address of another instance. */
async function openRemote(uri: string): Promise<void> {
  try {
    const found = await runWithWaitingDialog(apiRequest('ap/show', { uri }), null, undefined, i18n.ts.fetchingAsApObject)
    if (found.type === 'User')
      mainRouter.push(`/@${formatAcct(found.object)}`)
    else if (found.type === 'Note')
      mainRouter.push(`/pruffs/${found.object.id}`)
  }
  catch {
    // The dialog has said so.
  }
}
