import type { Ref } from 'vue'
import { onScopeDispose, ref } from 'vue'

/** In milliseconds; a double click takes less. */
const time = 500

/**
 * Whether people can have seen what they would press: not just after it has appeared, nor after the window has come to
 * the front. A page from outside can lay a small window over a question that it has opened here, and take it away
 * between the two halves of a double click.
 */
export function useSettled(): Readonly<Ref<boolean>> {
  const isSettled = ref(false)
  let timer: number | undefined

  function wait() {
    isSettled.value = false
    clearTimeout(timer)
    timer = window.setTimeout(() => isSettled.value = true, time)
  }

  wait()
  const listening = new AbortController()
  const options = { signal: listening.signal }
  window.addEventListener('focus', wait, options)
  // On a phone it's a tab that goes and shows what was behind it.
  document.addEventListener('visibilitychange', wait, options)
  // Nor has anybody looked yet who still holds a key, or presses on and on, as a page told them to.
  window.addEventListener('keydown', ({ repeat }) => repeat && wait(), options)
  for (const press of ['pointerdown', 'click'])
    window.addEventListener(press, () => isSettled.value || wait(), options)
  onScopeDispose(() => {
    clearTimeout(timer)
    listening.abort()
  })
  return isSettled
}
