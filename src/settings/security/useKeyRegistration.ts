/*
 * Walks somebody through adding a security key, with `stage` telling the page which step to show.
 * `begin` asks for the password, gets a challenge from the server and has the key answer it;
 * `save` then sends that answer along with the typed name. The password is kept in `key` between
 * the two, since both requests carry it.
 */
import { ref, shallowRef } from 'vue'
import { createSecurityKey } from '@/auth/securityKey'
import { errorText } from '@/core/api/errorText'
import { apiRequest } from '@/core/api/request'
import { showError, showSuccess } from '@/core/popups/dialogs'
import { askPassword } from '../askPassword'

interface NewKey {
  password: string
  challengeId: string
  clientDataJSON: string
  attestationObject: string
}

/** From the password to a key with a name: the person touches it, then says what it's called. */
export function useKeyRegistration() {
  const stage = ref<'none' | 'touching' | 'naming' | 'saving'>('none')
  const failure = ref('')
  const name = ref('')
  const key = shallowRef<NewKey>()

  async function begin() {
    const password = await askPassword()
    if (password === undefined)
      return
    failure.value = ''
    stage.value = 'touching'
    try {
      const { challengeId, challenge } = await apiRequest('i/2fa/register-key', { password })
      key.value = { password, challengeId, ...await createSecurityKey(challenge) }
      stage.value = 'naming'
    }
    catch (error) {
      console.warn('Error while registering?', error)
      failure.value = errorText(error)
      stage.value = 'none'
    }
  }

  function cancel() {
    key.value = undefined
    name.value = ''
    stage.value = 'none'
  }

  async function save() {
    stage.value = 'saving'
    try {
      await apiRequest('i/2fa/key-done', { ...key.value!, name: name.value })
    }
    catch (error) {
      // `key` and `name` are still there, so `save` can be called again.
      stage.value = 'naming'
      showError(error)
      return
    }
    // Success ends as giving up does: the password and the key's answer are dropped.
    cancel()
    showSuccess()
  }

  return { stage, failure, name, begin, save, cancel }
}
