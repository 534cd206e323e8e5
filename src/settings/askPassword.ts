import { askText, showError } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'

/** Whatever needs the password asks for it each time. Resolves with nothing when people think better of it. */
export async function askPassword(title: string = i18n.ts.password): Promise<string | undefined> {
  const { canceled, result } = await askText({ title, type: 'password' })
  return canceled ? undefined : result ?? ''
}

/** Does what only the owner of the account may. A failure is told. */
export async function withPassword(act: (password: string) => Promise<unknown>): Promise<void> {
  const password = await askPassword()
  if (password !== undefined)
    await act(password).catch(error => void showError(error))
}
