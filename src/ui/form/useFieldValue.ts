import type { Ref, ShallowRef } from 'vue'
import { computed, nextTick, onBeforeUnmount, onMounted, ref, shallowRef, watch } from 'vue'
import { useUnsaved } from '@/core/unsaved'
import { followTypedText } from './typedTexts'

interface FieldProps<T> {
  readonly modelValue?: T
  readonly type?: string
  readonly autocomplete?: string
  readonly autofocus?: boolean
  readonly debounce?: boolean
  readonly manualSave?: boolean
  readonly refused?: boolean
}

/**
 * The copy of its value that a text field works on, and when it tells others about it: at every change, a second
 * after the last one (`debounce`), or when somebody presses its save button (`manualSave`).
 */
export function useFieldValue<T>(field: Readonly<ShallowRef<HTMLInputElement | HTMLTextAreaElement | null>>, props: FieldProps<T>, { name, read, send }: {
  /** tells the fields of a form apart */
  name?: string
  /** what the typed text stands for */
  read: (text: string) => T
  send: (value: T) => void
}): { text: Ref<string>, unsaved: Readonly<Ref<boolean>>, report: () => void, flush: () => void, onInput: (event: Event) => void } {
  const textOf = (value: T | undefined) => value == null || Number.isNaN(value) ? '' : String(value)

  const text = shallowRef(textOf(props.modelValue))
  const changed = ref(false)
  const unsaved = computed(() => !!props.manualSave && (changed.value || !!props.refused))
  let sent: { value: T } | null = null
  let takesOver = false
  let timer: ReturnType<typeof setTimeout> | undefined

  // A search is quickly typed again, and the browser knows how people sign in.
  const isWork = () => props.type !== 'search' && !/username|current-password/.test(props.autocomplete ?? '')
  /** what stood here before anybody typed */
  let given = text.value
  /** the last text that the server or this device has taken */
  let kept = given
  useUnsaved({
    isUnsaved: () => !!text.value.trim() && text.value !== given && text.value !== kept && isWork(),
    name: () => field.value?.labels?.[0]?.textContent?.trim(),
    settle(taken) {
      const isTaken = (typed: string) => !typed.trim() || taken.has(typed.trim())
      // It may have been sent in pieces: a list of lines, or of words.
      if (isTaken(text.value) || text.value.split('\n').every(line => isTaken(line) || line.split(' ').every(isTaken)))
        kept = text.value
    },
  })

  function report() {
    clearTimeout(timer)
    timer = undefined
    changed.value = false
    const value = read(text.value)
    sent = { value }
    send(value)
  }

  // Nobody should have to wait a second before they go on: what was typed goes out before the form does.
  function flush() {
    if (timer !== undefined)
      report()
  }

  watch(() => props.modelValue, (value) => {
    // What comes back is what was typed: written as a number, "1.0" would lose its end under the person's fingers.
    if (sent && Object.is(sent.value, value))
      return
    // Another window may have saved something: what is typed here and not saved yet stays.
    if (unsaved.value)
      return
    sent = null
    takesOver = true
    text.value = given = kept = textOf(value)
    takesOver = false
  })

  watch(text, () => {
    // Whoever changed the value knows it.
    if (props.manualSave || takesOver)
      return
    if (!props.debounce)
      return report()
    clearTimeout(timer)
    timer = setTimeout(report, 1000)
  }, { flush: 'sync' })

  followTypedText(name, text, unsaved, (left) => {
    changed.value = true
    text.value = left
  })

  let form: HTMLFormElement | null = null
  onMounted(() => {
    form = field.value?.form ?? null
    form?.addEventListener('submit', flush, { capture: true })
    if (props.autofocus)
      nextTick(() => field.value?.focus())
  })
  onBeforeUnmount(() => {
    form?.removeEventListener('submit', flush, { capture: true })
    flush()
  })

  return {
    text,
    unsaved,
    report,
    flush,
    onInput(event) {
      text.value = (event.target as HTMLInputElement).value
      changed.value = text.value !== textOf(props.modelValue)
    },
  }
}
