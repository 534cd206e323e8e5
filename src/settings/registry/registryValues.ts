import JSON5 from 'json5'
import { apiRequest } from '@/core/api/request'
import { apiRequestWithDialog, askConfirm, runWithWaitingDialog, showAlert } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'
import { askForm } from '@/ui/form/askForm'

export const textOfValue = (value: unknown): string => JSON5.stringify(value, null, '\t')

/** Throws for what isn't JSON5, and for numbers that JSON can't hold. */
export function parseValue(text: string | null): unknown {
  const value: unknown = JSON5.parse(text ?? '')
  JSON.stringify(value, (_name, part) => {
    if (typeof part === 'number' && !Number.isFinite(part))
      throw new SyntaxError(String(part))
    return part
  })
  return value
}

/** Whether the text stands for a value, and may take the place of one that is there. Tells people what is wrong with it. */
export async function mayStore(text: string | null, isThere: boolean): Promise<boolean> {
  try {
    parseValue(text)
  }
  catch {
    await showAlert({ type: 'error', text: i18n.ts.invalidValue })
    return false
  }
  return !isThere || !(await askConfirm({ type: 'warning', text: i18n.ts.saveConfirm })).canceled
}

/** Asks for a new value and where to put it, beginning with the scope that is shown. */
export async function createKey(shownScope: string[] = ['']): Promise<void> {
  await askForm(i18n.ts._registry.createKey, {
    key: { type: 'string', label: i18n.ts._registry.key },
    value: { type: 'string', multiline: true, label: i18n.ts.value },
    scope: { type: 'string', label: i18n.ts._registry.scope, default: shownScope.join('/') },
  }, async ({ key: name, value, scope: typed }) => {
    const key = name ?? ''
    // As it was typed: a name with a slash can only be meant where it was there before.
    const scope = typed === shownScope.join('/') ? shownScope : (typed ?? '').split('/')
    const keys = await runWithWaitingDialog(apiRequest('i/registry/keys-with-type', { scope }), () => {})
    if (!await mayStore(value, Object.hasOwn(keys ?? {}, key)))
      return false
    await apiRequestWithDialog('i/registry/set', { scope, key, value: parseValue(value) })
  })
}
