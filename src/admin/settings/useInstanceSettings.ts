import type { AdminMeta, AdminMetaChanges } from '@/core/api/records/adminMeta'
import type { FormField } from '@/ui/form/formSchema'
import type { SavedField } from '@/ui/form/useSavedForm'
import { shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { apiRequestWithDialog, showAlert, showError } from '@/core/popups/dialogs'
import { useSavedForm } from '@/ui/form/useSavedForm'
import { showChanges } from '../showChanges'
import { mergeValues } from './mergeValues'

/** The controls of some settings, by their names in `AdminMeta`. Each says what else there is to its reading and writing. */
export type SettingsSchema = Record<string, FormField & SavedField>

/** Some of the instance's settings in a form. Those without a control are `{}`. */
export function useInstanceSettings<const Fields extends Record<string, SettingsSchema[string] | SavedField>>(fields: Fields) {
  const ask = () => apiRequest('admin/meta', {})
  const { mergeIn, ...form } = useSavedForm<AdminMeta, Fields>(fields, { load: ask, save: saveSettings })

  /** What others have saved since the form was loaded stays, wherever nothing is typed here. */
  async function send(names: string[]): Promise<boolean> {
    try {
      mergeIn(await ask(), names, (before, mine, theirs, stored) => mergeValues(before, mine, theirs, Array.isArray(stored)))
    }
    catch (error) {
      showError(error)
      return false
    }
    return form.save(names)
  }

  const isSaving = shallowRef(false)

  return {
    ...form,
    isSaving,
    /** Sends all of them, or those of some tables. */
    async save(group: Partial<Fields> = fields): Promise<boolean> {
      const problem = problemIn(group, form.values)
      if (problem) {
        await showAlert({ type: 'error', text: problem })
        return false
      }
      isSaving.value = true
      const isSaved = await send(Object.keys(group))
      isSaving.value = false
      return isSaved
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
