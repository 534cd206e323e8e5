import { onScopeDispose, ref } from 'vue'
import { $i } from '@/core/account/account'
import { instanceUrl } from '@/core/instance/address'
import { showAlert, showSuccess } from '@/core/popups/dialogs'
import { copyTextToClipboard } from '@/core/text/clipboard'
import { i18n } from '@/locales/i18n'

// What friends read who aren't here yet: their language is unknown.
export const invitationTitle = 'Join Pruffo!'
export const invitationText = 'Join me on Pruffo!'

/** Leads friends of whoever is signed in to the sign-up form, and is counted as theirs. */
export const inviteLink = $i ? `${instanceUrl}/invite/${$i.id}` : ''

/** The button that copies the link says so for two seconds. */
export function useCopiedLink(texts: { copy: string, copied: string }) {
  const copyLabel = ref(texts.copy)
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  function copy() {
    if (!copyTextToClipboard(inviteLink)) {
      showAlert({ type: 'error', text: i18n.ts.somethingHappened })
      return
    }
    showSuccess()
    copyLabel.value = texts.copied
    clearTimeout(timer)
    timer = setTimeout(() => copyLabel.value = texts.copy, 2000)
  }

  return { copyLabel, copy }
}
