import type { AdminMeta, AdminMetaChanges } from '@/core/api/records/adminMeta'
import type { FormField } from '@/ui/form/formSchema'
import type { SavedField } from '@/ui/form/useSavedForm'
import { shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { apiRequestWithDialog, showAlert, showError } from '@/core/popups/dialogs'
import { useSavedForm } from '@/ui/form/useSavedForm'
import { showChanges } from '../showChanges'
import { isSame, mergeValues } from './mergeValues'

/** The controls of some settings, by their names in `AdminMeta`. Each says what else there is to its reading and writing. */
export type SettingsSchema = Record<string, FormField & SavedField>

type Settings = Record<string, unknown>

/** Some of the instance's settings in a form. Those without a control are `{}`. */
export function useInstanceSettings<const Fields extends Record<string, SettingsSchema[string] | SavedField>>(fields: Fields) {
  /** the server's record, as the form shows it but for what is typed */
  let known: Settings | undefined
  const storedIn = (record: Settings, name: string) => record[fields[name]!.read ?? name]
  const shownIn = (record: Settings, name: string) => fields[name]!.convert ? fields[name]!.convert.show(storedIn(record, name)) : storedIn(record, name)

  const form = useSavedForm<AdminMeta, Fields>(fields, { load, save: saveSettings })
  const values = form.values as Settings

  async function load() {
    const settings = await apiRequest('admin/meta', {})
    // While something is typed, the form stays as it is.
    if (!known || Object.keys(fields).every(name => isSame(values[name], shownIn(known!, name))))
      known = { ...settings }
    return settings
  }

  function know(names: string[], valueOf: (name: string) => unknown) {
    known = { ...known, ...Object.fromEntries(names.map(name => [fields[name]!.read ?? name, valueOf(name)])) }
  }

  /** What others have saved since the form was loaded stays, wherever nothing is typed here. */
  async function takeOver(names: string[]) {
    const present: Settings = { ...await apiRequest('admin/meta', {}) }
    for (const name of names)
      values[name] = mergeValues(shownIn(known!, name), values[name], shownIn(present, name), Array.isArray(storedIn(present, name)))
    know(names, name => storedIn(present, name))
  }

  /** Tells people when they aren't taken. */
  async function send(names: string[]): Promise<boolean> {
    try {
      await takeOver(names)
    }
    catch (error) {
      showError(error)
      return false
    }
    const sent = { ...values }
    const isSaved = await form.save(names)
    if (isSaved)
      know(names, name => fields[name]!.convert ? fields[name]!.convert.store(sent[name]) : sent[name])
    return isSaved
  }

  const isSaving = shallowRef(false)

  return {
    ...form,
    isSaving,
    /** Sends all of them, or those of some tables. */
    async save(group: Partial<Fields> = fields): Promise<boolean> {
      const problem = problemIn(group, values)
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

function problemIn(fields: Record<string, SettingsSchema[string] | SavedField | undefined>, values: Settings): string | undefined {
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
