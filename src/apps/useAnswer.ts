import { ref } from 'vue'
import { showError } from '@/core/popups/dialogs'

/** Tells the server what somebody has answered an app. When that fails they read why, and can answer again. */
export function useAnswer() {
  const isAnswering = ref(false)

  async function answer<T>(request: Promise<T>, done: (reply: T) => void) {
    isAnswering.value = true
    try {
      done(await request)
    }
    catch (error) {
      showError(error)
    }
    finally {
      isAnswering.value = false
    }
  }

  return { isAnswering, answer }
}
