import type { Ref } from 'vue'
import { ref, watchEffect } from 'vue'

/** A host as people write it. Few have other letters than ASCII: what reads their code is loaded for them only. */
export function useShownHost(host: () => string): Readonly<Ref<string>> {
  const shown = ref('')
  watchEffect(async () => {
    const name = host()
    shown.value = name
    if (!/(?:^|\.)xn--/i.test(name))
      return
    const { toUnicode } = await import('punycode/')
    if (shown.value === name)
      shown.value = toUnicode(name)
  })
  return shown
}
