import type { InjectionKey, Ref } from 'vue'
import { inject, provide, reactive, watch } from 'vue'
import { useFormDraft } from './useFormDraft'

const typedTextsKey: InjectionKey<Record<string, string>> = Symbol('typedTexts')

/** For a page whose fields are each saved by hand: what is typed in them and not saved is there again after a reload. */
export function keepTypedTexts(): void {
  const texts = reactive<Record<string, string>>({})
  provide(typedTextsKey, texts)
  useFormDraft('texts', {
    changes: () => Object.keys(texts).length ? { ...texts } : undefined,
    restore: left => Object.assign(texts, left),
  })()
}

/** For a field: takes up what was left in it, and leaves there what isn't saved. */
export function followTypedText(name: string | undefined, text: Readonly<Ref<string>>, isUnsaved: Readonly<Ref<boolean>>, takeUp: (text: string) => void): void {
  const texts = inject(typedTextsKey, null)
  if (!texts || !name)
    return
  watch(() => texts[name], left => left !== undefined && left !== text.value && takeUp(left), { immediate: true })
  watch([text, isUnsaved], () => {
    if (isUnsaved.value)
      texts[name] = text.value
    else
      delete texts[name]
  })
}
