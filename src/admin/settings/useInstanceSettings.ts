import type { AdminMeta, AdminMetaChanges } from '@/core/api/records/adminMeta'
import type { FormField } from '@/ui/form/formSchema'
import type { SavedField } from '@/ui/form/useChanges'
import { apiRequest } from '@/core/api/request'
import { apiRequestWithDialog } from '@/core/popups/dialogs'
import { useForm } from '@/ui/form/useForm'
import { showChanges } from '../showChanges'

/** The controls of some settings, by their names in `AdminMeta`. Each says what else there is to its reading and writing. */
export type SettingsSchema = Record<string, FormField & SavedField>

/** Some of the instance's settings in a form. Those without a control are `{}`. `subject` tells the forms of a page apart. */
export function useInstanceSettings<const Fields extends Record<string, SettingsSchema[string] | SavedField>>(fields: Fields, subject?: string) {
  const form = useForm<AdminMeta, Fields>(fields, { load: () => apiRequest('admin/meta', {}), save: saveSettings, subject })

  /** Sends all of them, or those of some tables. */
  return { ...form, save: (group: Partial<Fields> = fields) => form.save(Object.keys(group)) }
}

/** Rejects after its own alert. */
export async function saveSettings(changes: AdminMetaChanges): Promise<void> {
  await apiRequestWithDialog('admin/update-meta', changes)
  showChanges()
}
