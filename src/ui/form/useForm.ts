import type { FieldForm, FormField } from './formSchema'
import type { Change, SavedField } from './useChanges'
import { computed, inject, onActivated, ref, shallowRef, watch } from 'vue'
import { DraftShelf } from '@/core/DraftShelf'
import { useDraft } from '@/core/OpenDraft'
import { askConfirm, showAlert, showError } from '@/core/popups/dialogs'
import { TabShelf } from '@/core/TabShelf'
import { taskQueue } from '@/core/taskQueue'
import { ownFields, useUnsaved } from '@/core/unsaved'
import { i18n } from '@/locales/i18n'
import { pageIdentityKey } from '../surroundings'
import { fieldForm } from './formSchema'
import { useChanges } from './useChanges'

type Shown<Stored, Name, Field> = Field extends { convert: { show: (stored: any) => infer Value } } ? Value
  : Field extends { read: infer Read extends keyof Stored } ? Stored[Read]
    : Name extends keyof Stored ? Stored[Name] : never

interface Source<Stored> {
  /** what is saved, where this window knows that and follows it */
  read?: () => Stored
  /** asks for what is saved; for something new, gives what it begins with. Beside `read` it brings that up to date. */
  load?: () => Promise<Stored | void>
  /** When the changes aren't taken it tells people, and rejects or gives `false`. */
  save: (changes: Record<string, unknown>) => Promise<unknown>
  /** It's for something that isn't there yet. */
  isNew?: boolean
  /** what the form is about, where its page doesn't say so */
  subject?: string
}

/** Unsaved changes that the form has begun with. */
export interface FormDraft {
  readonly isShown: boolean
  readonly isNew: boolean
  discard: () => unknown
}

/** Quickly made again, and people forget that they have made them. */
const choices = new Set<unknown>(['boolean', 'radio', 'enum', 'range'] satisfies FormField['type'][])

/** by field: changes, and for something new only what they have come to */
type Kept = Record<string, unknown>
const changesOfTab = new TabShelf<Kept>()
const newThings = new DraftShelf<Kept>('formDrafts')

/**
 * Values for `FormFields` that are saved together, by a button. Only what somebody has changed here belongs to the form.
 * That is there again after a reload, and where it's for something new also days later.
 */
export function useForm<Stored extends object, const Fields extends Record<string, SavedField>>(fields: Fields, source: Source<Stored>) {
  const { isNew = false, subject = '' } = source
  const names = Object.keys(fields)
  const field = (name: string): SavedField => fields[name]!
  const loaded = shallowRef<Stored>()
  const stored = source.read ? computed(source.read) : loaded
  const { changes, values, savedIn, catchUp, settle, begin } = useChanges(fields, () => stored.value)

  // ---- What isn't saved when the page goes

  const isSecret = (name: string) => field(name).kind === 'password'
  const isKept = (name: string, value: unknown) => !isSecret(name) && (isNew || !choices.has(field(name).type ?? typeof value))

  function kept(): Kept | undefined {
    const worthwhile = [...changes].filter(([name, { to }]) => isKept(name, to))
    return worthwhile.length ? Object.fromEntries(worthwhile.map(([name, change]) => [name, isNew ? change.to : change])) : undefined
  }

  const purpose = encodeURIComponent(`${inject(pageIdentityKey, '')} ${names[0]} ${subject}`)
  const draft = useDraft<Kept>(isNew ? newThings : changesOfTab, purpose, kept)
  // Once both kinds lay on the device: there nobody looks for the changes of something saved any more.
  if (!isNew)
    newThings.keysFor(purpose).forEach(key => newThings.delete(key))
  const hasBegunWithChanges = ref(false)
  watch(() => changes.size, size => hasBegunWithChanges.value &&= size > 0, { flush: 'sync' })

  let isOpen = false
  async function openDraft(): Promise<void> {
    if (isOpen)
      return
    isOpen = true
    const left = await draft.open() ?? {}
    const resumed = names.filter(name => name in left && !changes.has(name))
    resumed.forEach(name => changes.set(name, isNew ? { from: savedIn(name), to: left[name] } : left[name] as Change))
    await catchUp(resumed)
    hasBegunWithChanges.value = changes.size > 0
  }

  function forget() {
    changes.clear()
    draft.delete()
  }

  ownFields()
  useUnsaved({
    isUnsaved: () => changes.size > 0,
    keep: () => draft.save() && ![...changes.keys()].some(isSecret),
    discard: forget,
  })

  // ---- Loading and saving

  const saving = shallowRef<readonly string[]>([])
  const inTurn = taskQueue(1)

  async function ask(): Promise<void> {
    const answer = await source.load?.()
    if (answer)
      loaded.value = answer
  }

  /** Called again, the form of something new is for another one. */
  async function load(): Promise<void> {
    await inTurn(ask)
    begin()
    await openDraft()
  }
  if (source.read)
    void openDraft()

  onActivated(() => {
    hasBegunWithChanges.value = changes.size > 0
    // It may be loading for the first time.
    if (loaded.value && !isNew)
      inTurn(ask).catch(error => console.warn('What is saved could not be asked for again:', error))
  })

  /**
   * Saves the fields, changed or not; only those named, if a page saves them in groups. It may also send them in another
   * way than usual. Resolves with whether they were taken.
   */
  async function save(group: readonly (keyof Fields & string)[] = names, send = source.save): Promise<boolean> {
    const wrong = group.find(name => field(name).problem?.(values[name]))
    if (wrong !== undefined) {
      await showAlert({ type: 'error', text: `${field(wrong).label}: ${field(wrong).problem!(values[wrong])}` })
      return false
    }
    return inTurn(async () => {
      saving.value = group
      try {
        // Somebody else may have saved something since.
        if (!isNew)
          await ask()
        await catchUp(group)
        return await sendAll(group, send)
      }
      catch (error) {
        showError(error)
        return false
      }
      finally {
        saving.value = []
      }
    })
  }

  async function sendAll(group: readonly string[], send: typeof source.save): Promise<boolean> {
    const sent = group.map((name) => {
      const { read = name, write = read, convert } = field(name)
      return { name, read, write, value: values[name], stored: convert ? convert.store(values[name]) : values[name], before: savedIn(name) }
    })
    const isTaken = await send(Object.fromEntries(sent.map(({ write, stored }) => [write, stored]))).then(taken => taken !== false, () => false)
    if (!isTaken)
      return false
    if (loaded.value && !isNew)
      loaded.value = { ...loaded.value, ...Object.fromEntries(sent.map(({ read, stored }) => [read, stored])) }
    sent.forEach(({ name, value, stored, before }) => settle(name, value, stored, before))
    draft.save()
    return true
  }

  const byField: FieldForm = {
    isUnsaved: name => changes.has(name) && !saving.value.includes(name),
    save: name => save([name]),
  }

  return {
    values: Object.defineProperty(values, fieldForm, { value: byField }) as { -readonly [Name in keyof Fields]: Shown<Stored, Name, Fields[Name]> } & { readonly [fieldForm]: FieldForm },
    load,
    save,
    isSaving: computed(() => saving.value.length > 0),
    isEdited: () => changes.size > 0,
    /** drops what isn't saved, when there is nothing left that it belongs to */
    forget,
    draft: {
      get isShown() {
        return hasBegunWithChanges.value
      },
      isNew,
      async discard() {
        const { canceled } = await askConfirm({ type: 'warning', text: i18n.ts.discardDraft })
        if (!canceled)
          forget()
      },
    } satisfies FormDraft,
  }
}
