import type { FormSchema, FormValues } from './formSchema'
import { openPopup } from '@/core/popups/popupLayer'

export type FormResult<S extends FormSchema> = { canceled?: undefined, result: FormValues<S> } | { canceled: true, result?: undefined }

/**
 * Asks several things at once. With `send` the dialog stays until that has taken the answers: it tells people why not,
 * and rejects or gives `false`.
 */
export function askForm<const S extends FormSchema>(title: string, form: S, send?: (result: FormValues<S>) => Promise<unknown>): Promise<FormResult<S>> {
  return new Promise((resolve) => {
    openPopup('OvFormDialog', { title, form, send: send as ((result: object) => Promise<unknown>) | undefined }, {
      done: answer => resolve(answer as FormResult<S>),
    }, 'closed')
  })
}
