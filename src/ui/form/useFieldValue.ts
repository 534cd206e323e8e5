import type { Ref, ShallowRef } from 'vue'
import { nextTick, onBeforeUnmount, onMounted, shallowRef, watch } from 'vue'
import { useTypedText } from '@/core/drafts/unsaved'
import { takeFocus } from '@/core/input/keepFocus'

/** What all fields have in which people type. */
export interface TypedFieldProps {
  readonly?: boolean
  disabled?: boolean
  placeholder?: string
  autocomplete?: string
  spellcheck?: boolean | 'true' | 'false'
  /** the longest text that can be typed; for numbers and dates the largest value */
  max?: number | string
  autofocus?: boolean
  /** Others hear of a change a second after the last one. */
  debounce?: boolean
  /** It holds something that its own button saves. */
  unsaved?: boolean
}

/** The copy of its value that a text field works on. Others hear of it at every change, or a second after the last one (`debounce`). */
export function useFieldValue<T>(
  field: Readonly<ShallowRef<HTMLInputElement | HTMLTextAreaElement | null>>,
  props: Readonly<TypedFieldProps> & { readonly modelValue?: T },
  { read, send }: {
    /** what the typed text stands for */
    read: (text: string) => T
    send: (value: T) => void
  },
): { text: Ref<string>, flush: () => void, onInput: (event: Event) => void } {
  const textOf = (value: T | undefined) => value == null || Number.isNaN(value) ? '' : String(value)

  const text = shallowRef(textOf(props.modelValue))
  /** what stood here before anybody typed */
  let given = text.value
  let sent: { value: T } | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  useTypedText({
    isUnsaved: () => !!text.value.trim() && text.value !== given,
    name: () => field.value?.labels?.[0]?.textContent?.trim(),
  })

  function report() {
    clearTimeout(timer)
    timer = undefined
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
    sent = null
    text.value = given = textOf(value)
  })

  let form: HTMLFormElement | null = null
  onMounted(() => {
    form = field.value?.form ?? null
    form?.addEventListener('submit', flush, { capture: true })
    if (props.autofocus)
      nextTick(() => takeFocus(field.value))
  })
  onBeforeUnmount(() => {
    form?.removeEventListener('submit', flush, { capture: true })
    flush()
  })

  return {
    text,
    flush,
    onInput(event) {
      text.value = (event.target as HTMLInputElement).value
      if (!props.debounce)
        return report()
      clearTimeout(timer)
      timer = setTimeout(report, 1000)
    },
  }
}
