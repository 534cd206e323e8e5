import type { Ref } from 'vue'
import { showError } from './dialogs'

/** Hides something from the press on, so that nothing moves up later, under the next one. If the server refuses, it's back, and people are told why. */
export async function hideAtOnce(isHidden: Ref<boolean>, request: Promise<unknown>, tell: (error: unknown) => unknown = showError): Promise<void> {
  isHidden.value = true
  try {
    await request
  }
  catch (error) {
    isHidden.value = false
    tell(error)
  }
}
