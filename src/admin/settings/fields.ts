import type { SettingsSchema } from './useInstanceSettings'
import type { StringField } from '@/ui/form/formSchema'
import { hostOf } from '@/core/text/hostOf'
import { lines } from '@/ui/form/conversions'

/** Browsers like to fill in the administrator's own name and password, which would then be saved as the instance's. */
export const secret = (label: string) => ({ type: 'string', kind: 'password', label, autocomplete: 'new-password' }) as const satisfies StringField
export const text = (label: string, description?: string) => ({ type: 'string', label, description, autocomplete: 'off' }) as const satisfies StringField
export const longText = (label: string, description?: string) => ({ type: 'string', multiline: true, label, description }) as const satisfies StringField
/** A list with an entry in each line. */
export const lineByLine = (label: string, description?: string) => ({ ...longText(label, description), convert: lines }) satisfies SettingsSchema[string]

export function hosts(label: string, description?: string) {
  return ({
    ...longText(label, description),
    convert: { ...lines, store: (text: string) => text.split('\n').map(hostOf) },
  }) satisfies SettingsSchema[string]
}
