/*
 * Lets a form edit the address through `address`: setting it shows the text at once, asks for the
 * password and sends both.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequestWithDialog } from '@/core/popups/dialogs'
import { askPassword } from './askPassword'

/** The account's address, which only changes with the password: until then, what was typed stays unsaved. */
export function useEmailAddress() {
  const typed = shallowRef<string>()
  const isUnsaved = ref(false)

  async function save(email: string) {
    typed.value = email
    isUnsaved.value = true
    const password = await askPassword()
    if (password === undefined)
      return
    await apiRequestWithDialog('i/update-email', { password, email }).then(() => {
      // Another address may have been typed while this one was on its way.
      if (typed.value === email)
        isUnsaved.value = false
    }, () => {})
  }

  // Until the account itself changes, `typed` covers the old address, also after a successful
  // save.
  watch(() => $i!.email, () => {
    if (!isUnsaved.value)
      typed.value = undefined
  })

  const address = computed({ get: () => typed.value ?? $i!.email ?? '', set: save })
  return { address, isUnsaved }
}
