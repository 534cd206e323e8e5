import type { AdminMeta, AdminMetaChanges } from '@/core/api/records/adminMeta'
import type { FormField } from '@/ui/form/formSchema'
import type { SavedField } from '@/ui/form/useChanges'
import { apiRequest } from '@/core/api/request'
import { apiRequestWithDialog, showAlert } from '@/core/popups/dialogs'
import { useForm } from '@/ui/form/useForm'
import { showChanges } from '../showChanges'

/** The controls of some settings, by their names in `AdminMeta`. Each says what else there is to its reading and writing. */
export type SettingsSchema = Record<string, FormField & SavedField>

/** Some of the instance's settings in a form. Those without a control are `{}`. `subject` tells the forms of a page apart. */
export function useInstanceSettings<const Fields extends Record<string, SettingsSchema[string] | SavedField>>(fields: Fields, subject?: string) {
  const form = useForm<AdminMeta, Fields>(fields, { load: () => apiRequest('admin/meta', {}), save: saveSettings, subject })

  return {
    ...form,
    /** Sends all of them, or those of some tables. */
    async save(group: Partial<Fields> = fields): Promise<boolean> {
      const problem = problemIn(group, form.values)
      if (problem) {
        await showAlert({ type: 'error', text: problem })
        return false
      }
      return form.save(Object.keys(group))
    },
  }
}

function problemIn(fields: Record<string, SettingsSchema[string] | SavedField | undefined>, values: Record<string, unknown>): string | undefined {
  for (const [name, field] of Object.entries(fields)) {
    const problem = field && 'problem' in field ? field.problem?.(values[name]) : undefined
    if (problem)
      return `${(field as FormField).label}: ${problem}`
  }
}

/** Rejects after its own alert. */
export async function saveSettings(changes: AdminMetaChanges): Promise<void> {
  await apiRequestWithDialog('admin/update-meta', changes)
  showChanges()
}
