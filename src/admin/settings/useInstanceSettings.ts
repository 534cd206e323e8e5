import type { AdminMeta, AdminMetaChanges } from '@/core/api/records/adminMeta'
import type { SavedField } from '@/ui/form/useSavedForm'
import { shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { apiRequestWithDialog } from '@/core/popups/dialogs'
import { useSavedForm } from '@/ui/form/useSavedForm'
import { showChanges } from '../showChanges'

/** Some of the instance's settings in a form. */
export function useInstanceSettings<const Fields extends Record<string, SavedField>>(fields: Fields) {
  const isSaving = shallowRef(false)
  const form = useSavedForm<AdminMeta, Fields>(fields, { load: () => apiRequest('admin/meta', {}), save: saveSettings })

  return {
    ...form,
    isSaving,
    async save(group?: readonly (keyof Fields & string)[]): Promise<boolean> {
      isSaving.value = true
      const isSaved = await form.save(group)
      isSaving.value = false
      return isSaved
    },
  }
}

/** Rejects after its own alert. */
export async function saveSettings(changes: AdminMetaChanges): Promise<void> {
  await apiRequestWithDialog('admin/update-meta', changes)
  showChanges()
}
