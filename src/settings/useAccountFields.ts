import type { OwnAccount } from '@/core/api/records/account'
import type { SavedField } from '@/ui/form/useChanges'
import { nextTick, onScopeDispose } from 'vue'
import { renewAccount } from '@/core/account/account'
import { isAPIError } from '@/core/api/request'
import { appStream } from '@/core/stream/appStream'
import { useUnsaved } from '@/core/unsaved'
import { fieldForm } from '@/ui/form/formSchema'
import { useForm } from '@/ui/form/useForm'

/**
 * Fields of the own account, behind the controls of a form without a save button. A choice is saved as soon as it's made;
 * what people type waits for the field's own button. All fields go out together, as the account has them by then.
 */
export function useAccountFields<Fields extends Record<string, unknown>>(
  read: () => Fields,
  /** Sends them to the server, and tells people when that fails. Resolves with the account, or what has changed of it. */
  send: (fields: Fields) => Promise<Partial<OwnAccount>>,
  /** what there is to some of the fields */
  rules: { [Name in keyof Fields]?: SavedField } = {},
) {
  const names = Object.keys(read())
  const { values, save, draft } = useForm<Fields, Record<keyof Fields & string, SavedField>>(
    Object.fromEntries(names.map(name => [name, rules[name] ?? {}])) as Record<keyof Fields & string, SavedField>,
    { read, save: sendAll },
  )
  const shown = values as Record<string, unknown>
  /** choices that the server hasn't taken yet */
  const chosen = new Set<string>()
  useUnsaved({ isUnsaved: () => chosen.size > 0 })

  async function sendAll(changes: Record<string, unknown>): Promise<void> {
    const settled = () => Object.keys(changes).filter(name => Object.is(shown[name], changes[name]) && chosen.delete(name))
    try {
      await renewAccount(send({ ...read(), ...changes }))
      settled()
    }
    catch (error) {
      // Without an answer a choice is kept, and sent with the next connection. A refused one goes back.
      if (isAPIError(error))
        settled().forEach(name => shown[name] = read()[name])
      throw error
    }
  }

  async function saveChoices(): Promise<void> {
    // What else changes at this moment goes along.
    await nextTick()
    if (chosen.size)
      await save([...chosen])
  }

  values[fieldForm].saveChoice = (name: string) => {
    chosen.add(name)
    void saveChoices()
  }
  appStream.on('_connected_', saveChoices)
  onScopeDispose(() => void appStream.off('_connected_', saveChoices))

  return { values: values as { -readonly [Name in keyof Fields]: Fields[Name] }, draft, /** sends them also when nothing was changed */ save: () => save([]) }
}
