import type { SavedField } from '@/ui/form/useChanges'
import { nextTick, onScopeDispose } from 'vue'
import { useUnsaved } from '@/core/drafts/unsaved'
import { appStream } from '@/core/stream/appStream'
import { taskQueue } from '@/core/taskQueue'
import { fieldForm } from '@/ui/form/formSchema'
import { useForm } from '@/ui/form/useForm'
import { askForAccount } from './changeAccount'

/**
 * Fields of the own account, behind the controls of a form without a save button. A choice is saved as soon as it's made;
 * what people type waits for the field's own button. All fields go out together, as the account has them by then.
 */
export function useAccountFields<Fields extends Record<string, unknown>>(
  read: () => Fields,
  /** Changes the account, and tells people when that fails. */
  send: (fields: Fields) => Promise<void>,
  /** what there is to some of the fields */
  rules: { [Name in keyof Fields]?: SavedField } = {},
) {
  const sendAll = (changes: Partial<Fields>) => send({ ...read(), ...changes })
  const names = Object.keys(read())
  const { values, save, isEdited, isOvertaken, revert, draft } = useForm<Fields, Record<keyof Fields & string, SavedField>>(
    Object.fromEntries(names.map(name => [name, rules[name] ?? {}])) as Record<keyof Fields & string, SavedField>,
    {
      read,
      load: askForAccount,
      save: sendAll,
    },
  )
  const choices = new Set<string>()
  /** those that the server hasn't taken yet */
  const chosen = () => [...choices].filter(isEdited)
  useUnsaved({ isUnsaved: () => chosen().length > 0 })

  const isAccountKnown = () => askForAccount().then(() => true, () => false)
  const inTurn = taskQueue(1)
  const saveChoices = () => inTurn(async () => {
    // What else changes at this moment goes along.
    await nextTick()
    const sent = chosen().map(name => ({ name, value: values[name] }))
    let hasGoneOut = false
    const isTaken = !sent.length || await save(sent.map(({ name }) => name), (changes) => {
      hasGoneOut = true
      return sendAll(changes)
    })
    // Without a connection they wait for the next one. Otherwise each control shows what the server has.
    if (!isTaken && hasGoneOut && await isAccountKnown())
      sent.filter(({ name, value }) => values[name] === value).forEach(({ name }) => revert(name))
  })

  values[fieldForm].saveChoice = (name: string) => {
    choices.add(name)
    void saveChoices()
  }

  /** What has waited goes out only where nobody has chosen something else meanwhile. */
  async function onConnected(): Promise<void> {
    if (!chosen().length || !await isAccountKnown())
      return
    chosen().filter(isOvertaken).forEach(revert)
    await saveChoices()
  }
  appStream.on('_connected_', onConnected)
  onScopeDispose(() => void appStream.off('_connected_', onConnected))

  return { values: values as { -readonly [Name in keyof Fields]: Fields[Name] }, draft, /** sends them also when nothing was changed */ save: () => save([]) }
}
