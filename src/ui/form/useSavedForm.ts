import type { Conversion } from './conversions'
import { onActivated, shallowReactive, shallowRef } from 'vue'
import { tellTaken } from '@/core/unsaved'
import { isSameValue } from './conversions'
import { useFormDraft } from './useFormDraft'

/** How a field of the form stands in the record on the server. By itself it has the same name there, and the same value. */
export interface SavedField {
  read?: string
  /** when the server takes it by another name than it gives it */
  write?: string
  convert?: Conversion<any, any>
  /** A `password` isn't kept on this device. */
  kind?: string
}

type Shown<Loaded, Name, Field> = Field extends { convert: Conversion<any, infer Value> } ? Value
  : Field extends { read: infer Read extends keyof Loaded } ? Loaded[Read]
    : Name extends keyof Loaded ? Loaded[Name] : never

/**
 * Values for `FormFields` that live on the server and are saved by a button, all together. `load` is for a
 * `FormSuspense` around the form. While nothing is typed, the form follows the server whenever its page is shown again.
 * What is typed and not saved is there again after a reload.
 */
export function useSavedForm<Loaded extends object, const Fields extends Record<string, SavedField>>(fields: Fields, server: {
  load: () => Promise<Loaded>
  /** Tells people when the changes weren't taken, and rejects. */
  save: (changes: Record<string, unknown>) => Promise<unknown>
  /** what the form is about, where its page doesn't say so */
  subject?: string
}) {
  const names = Object.keys(fields)
  const field = (name: string): SavedField => fields[name]!
  const values = shallowReactive({}) as Record<string, unknown>
  /** the values as the server has them */
  const saved = shallowRef<Record<string, unknown>>({})

  const editedNames = () => names.filter(name => !isSameValue(values[name], saved.value[name]))
  const isEdited = () => editedNames().length > 0

  const openDraft = useFormDraft(`${names[0]} ${server.subject ?? ''}`, {
    changes() {
      const edited = editedNames().filter(name => field(name).kind !== 'password')
      return edited.length ? Object.fromEntries(edited.map(name => [name, values[name]])) : undefined
    },
    restore: changes => Object.assign(values, changes),
  })

  const storedIn = (record: object, name: string) => (record as Record<string, unknown>)[field(name).read ?? name]

  function show(name: string, stored: unknown) {
    const { convert } = field(name)
    return convert ? convert.show(stored) : stored
  }

  function store(name: string) {
    const { convert } = field(name)
    return convert ? convert.store(values[name]) : values[name]
  }

  /** Takes up what the server has by now. `merge` says what becomes of a field, from what it held before, what is typed, and what is new. */
  function mergeIn(record: Loaded, group: readonly string[], merge: (before: unknown, mine: unknown, theirs: unknown, stored: unknown) => unknown) {
    const news = Object.fromEntries(group.map(name => [name, show(name, storedIn(record, name))]))
    for (const name of group)
      values[name] = merge(saved.value[name], values[name], news[name], storedIn(record, name))
    saved.value = { ...saved.value, ...news }
  }

  /** What is typed and not saved stays, and is merged once it's saved. */
  function takeOver(record: Loaded) {
    const edited = editedNames()
    mergeIn(record, names.filter(name => !edited.includes(name)), (_before, _mine, theirs) => theirs)
  }

  async function load(): Promise<void> {
    takeOver(await server.load())
    await openDraft()
  }

  onActivated(async () => {
    // It's being loaded for the first time.
    if (!Object.keys(saved.value).length || isEdited())
      return
    const before = saved.value
    const record = await server.load().catch(error => console.warn('The settings could not be loaded again:', error))
    if (record && before === saved.value && !isEdited())
      takeOver(record)
  })

  /** Sends the fields, changed or not; only those named, if a page saves them in groups. Resolves with whether they were taken. */
  async function save(group: readonly (keyof Fields & string)[] = names): Promise<boolean> {
    const sent = group.map(name => ({ name, value: values[name], stored: store(name) }))
    try {
      await server.save(Object.fromEntries(sent.map(({ name, stored }) => [field(name).write ?? field(name).read ?? name, stored])))
    }
    catch {
      return false
    }
    // The server may have it in another form than its field.
    tellTaken(sent)
    saved.value = { ...saved.value, ...Object.fromEntries(sent.map(({ name, stored }) => [name, show(name, stored)])) }
    for (const { name, value } of sent) {
      // What was typed meanwhile is for the next time.
      if (Object.is(values[name], value))
        values[name] = saved.value[name]
    }
    return true
  }

  return { values: values as { -readonly [Name in keyof Fields]: Shown<Loaded, Name, Fields[Name]> }, load, mergeIn, save }
}
