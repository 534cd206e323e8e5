import { ref } from 'vue'
import { $i } from '@/core/account/account'
import { askToSignIn } from '@/core/account/requireSignIn'
import { apiRequest } from '@/core/api/request'
import { useUnsaved } from '@/core/drafts/unsaved'
import { showAlert } from '@/core/popups/dialogs'

/** What is being written for the chat beside a live picture. It goes out once, however often it's sent meanwhile, and stays if that fails. */
export function useChatDraft(streamId: () => string | undefined, failureText: string) {
  const text = ref('')
  useUnsaved({ isUnsaved: () => !!text.value.trim() })
  let isSending = false

  /** Gives what was sent, if anything was. */
  async function send(): Promise<string | undefined> {
    const typed = text.value
    const sent = typed.trim()
    const to = streamId()
    if (!sent || !to || isSending)
      return
    if (!$i)
      return void askToSignIn()
    isSending = true
    try {
      await apiRequest('live-chat/create', { text: sent, streamId: to })
      // What was typed meanwhile stays.
      if (text.value === typed)
        text.value = ''
      return sent
    }
    catch (error) {
      console.warn('The message was not sent:', error)
      showAlert({ type: 'error', text: failureText })
    }
    finally {
      isSending = false
    }
  }

  return { text, send }
}
