import type { FormSchema, FormValues } from './formSchema'
import { openPopup } from '@/core/popups/popupLayer'

export type FormResult<S extends FormSchema> = { canceled?: undefined, result: FormValues<S> } | { canceled: true, result?: undefined }

/** Asks several things at once. */
export function askForm<const S extends FormSchema>(title: string, form: S): Promise<FormResult<S>> {
  return new Promise((resolve) => {
    openPopup('OvFormDialog', { title, form }, {
      done: answer => resolve(answer as FormResult<S>),
    }, 'closed')
  })
}
