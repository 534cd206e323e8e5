import type { InstalledPlugin } from '@/core/stores/ColdStore'
import type { Choice, FormSchema } from '@/ui/form/formSchema'

const fieldTypes = new Set<unknown>(['string', 'number', 'boolean', 'enum', 'radio', 'range', 'array', 'object'])

/**
 * The form for a plugin's settings, with those that it has. A stranger has written it: it gets plain fields, without
 * styles of their own, and without the hints by which browsers fill in passwords.
 */
export function settingsForm({ config = {}, configData }: InstalledPlugin): FormSchema {
  const fields = Object.entries(config).filter(([, field]) => fieldTypes.has(field?.type))
  return Object.fromEntries(fields.map(([name, field]) => {
    const { type, label, description, required, hidden, multiline, step, min, max } = field
    return [name, {
      ...{ type, label, description, required, hidden, multiline, step, min, max },
      default: Object.hasOwn(configData, name) ? configData[name] : field.default,
      enum: choicesFrom(field.enum),
      options: choicesFrom(field.options),
    }]
  })) as FormSchema
}

function choicesFrom(choices: unknown): Choice[] {
  return Array.isArray(choices) ? choices.map(choice => ({ value: choice?.value, label: String(choice?.label ?? choice?.value) })) : []
}
