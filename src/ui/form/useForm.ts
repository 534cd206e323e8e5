import type { FieldForm, FormField } from './formSchema'
import type { Change, Press, SavedField } from './useChanges'
import { computed, inject, onActivated, ref, shallowRef, watch } from 'vue'
import { DraftShelf } from '@/core/drafts/DraftShelf'
import { useDraft } from '@/core/drafts/OpenDraft'
import { TabShelf } from '@/core/drafts/TabShelf'
import { NewThing, Unanswered } from '@/core/drafts/Unanswered'
import { ownFields, useUnsaved } from '@/core/drafts/unsaved'
import { askConfirm, showAlert, showError } from '@/core/popups/dialogs'
import { taskQueue } from '@/core/taskQueue'
import { i18n } from '@/locales/i18n'
import { pageIdentityKey } from '../surroundings'
import { fieldForm } from './formSchema'
import { isSent } from './mergeValues'
import { useChanges } from './useChanges'

type Shown<Stored, Name, Field> = Field extends { convert: { show: (stored: any) => infer Value } } ? Value
  : Field extends { read: infer Read extends keyof Stored } ? Stored[Read]
    : Name extends keyof Stored ? Stored[Name] : never

interface Source<Stored> {
  /** what is saved, where this window knows that and follows it */
  read?: () => Stored
  /** asks for what is saved; for something new, gives what it begins with. Beside `read` it brings that up to date. */
  load?: () => Promise<Stored | void>
  /**
   * Sends what it's handed. When that isn't taken it tells people and rejects; it gives `false` when nothing went out.
   * Something new has an `id` when an earlier press has made it already, though the answer was lost.
   */
  save: (values: any) => Promise<unknown>
  /** It's for something that isn't there yet. */
  isNew?: boolean
  /** Asks for the latest things of the kind that a new one becomes, so that it isn't made twice. */
  others?: () => Promise<readonly (Stored & { id: string })[]>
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
/** in the draft of something new, beside its fields */
const newestOtherKey = '(newest other)'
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
  /** what is saved, where it was asked for; for something new, what that begins with */
  const loaded = shallowRef(isNew ? source.read?.() : undefined)
  const stored = source.read && !isNew ? computed(source.read) : loaded
  const { changes, values, savedIn, drop, press, catchUp, send: sendPressed } = useChanges(fields, () => stored.value)

  const inTurn = taskQueue(1)
  const saving = shallowRef<readonly string[]>([])
  const newThing = new NewThing(async () => await source.others?.() ?? [])

  // ---- What isn't saved when the page goes

  const isSecret = (name: string) => field(name).kind === 'password'
  const isKept = (name: string, value: unknown) => !isSecret(name) && (isNew || !choices.has(field(name).type ?? typeof value))

  function kept(): Kept | undefined {
    const worthwhile = [...changes].filter(([name, { to }]) => isKept(name, to)).map(([name, change]) => [name, isNew ? change.to : change])
    return worthwhile.length ? { ...Object.fromEntries(worthwhile), [newestOtherKey]: newThing.before } : undefined
  }

  const purpose = encodeURIComponent(`${inject(pageIdentityKey, '')} ${names[0]} ${subject}`)
  const draft = useDraft<Kept>(isNew ? newThings : changesOfTab, purpose, kept)
  const hasBegunWithChanges = ref(false)
  watch(() => changes.size, (size) => {
    hasBegunWithChanges.value &&= size > 0
    // Whoever begins anew means another one, though it may say the same.
    if (!size)
      newThing.before = undefined
  }, { flush: 'sync' })

  let isOpen = false
  async function openDraft(): Promise<void> {
    if (isOpen)
      return
    isOpen = true
    const left = await draft.open() ?? {}
    newThing.before ??= left[newestOtherKey] as string | undefined
    const resumed = names.filter(name => name in left && !changes.has(name))
    for (const name of resumed) {
      const { from, to, sent } = isNew ? { from: savedIn(name), to: left[name] } : left[name] as Change
      changes.set(name, { from, to, sent: new Unanswered(sent?.things) })
    }
    if (resumed.length && source.read)
      await inTurn(ask).catch(error => console.warn('What is saved could not be asked for:', error))
    await catchUp(resumed)
    hasBegunWithChanges.value = changes.size > 0
  }

  function forget() {
    names.forEach(drop)
    draft.delete()
  }

  ownFields()
  useUnsaved({
    isUnsaved: () => changes.size > 0,
    keep: () => draft.save() && ![...changes.keys()].some(isSecret),
    discard: forget,
  })

  // ---- Loading and saving

  async function ask(): Promise<void> {
    const answer = await source.load?.()
    if (answer)
      loaded.value = answer
  }

  /** Called again, the form of something new is for another one. */
  async function load(): Promise<void> {
    await inTurn(ask)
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

  const pressedIn = (press: Press, name: string) => name in press ? press[name] : savedIn(name)

  /** What an earlier press has made already, though its answer was lost. */
  const findMade = (press: Press) => newThing.find(thing => names.every(name => isSent(pressedIn(press, name), savedIn(name, thing))))

  /**
   * Saves the fields as they stand now, changed or not; only those named, if a page saves them in groups. It may also send
   * them in another way than usual. Resolves with whether they were taken.
   */
  async function save(group: readonly (keyof Fields & string)[] = names, send = source.save): Promise<boolean> {
    const wrong = group.find(name => field(name).problem?.(values[name]))
    if (wrong !== undefined) {
      await showAlert({ type: 'error', text: `${field(wrong).label}: ${field(wrong).problem!(values[wrong])}` })
      return false
    }
    const pressed = press(group)
    return inTurn(async () => {
      saving.value = group
      try {
        const made = isNew ? await findMade(pressed) : undefined
        // Somebody else may have saved something since.
        if (!isNew) {
          await ask()
          await catchUp(Object.keys(pressed))
        }
        return await sendPressed(pressed, () => deliver(group, pressed, values => send(made ? { ...values, id: made.id } : values)))
      }
      catch (error) {
        showError(error)
        return await sendPressed(pressed, async () => false)
      }
      finally {
        saving.value = []
        draft.save()
      }
    })
  }

  async function deliver(group: readonly string[], press: Press, send: typeof source.save): Promise<unknown> {
    const sent = group.map((name) => {
      const { read = name, write = read, convert } = field(name)
      const value = pressedIn(press, name)
      return { read, write, value: convert ? convert.store(value) : value }
    })
    // Should the page go before the answer comes, the next one knows what was sent.
    draft.scheduleSave()
    const answer = await send(Object.fromEntries(sent.map(({ write, value }) => [write, value])))
    if (answer !== false) {
      newThing.before = undefined
      loaded.value &&= { ...loaded.value, ...Object.fromEntries(sent.map(({ read, value }) => [read, value])) }
    }
    return answer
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
    isEdited: (name?: string) => name === undefined ? changes.size > 0 : changes.has(name),
    /** Shows again what is saved. */
    revert: drop,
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
