import { ref, watch } from 'vue'
import { $i } from '@/core/account/account'
import { askToSignIn } from '@/core/account/requireSignIn'
import { apiRequest } from '@/core/api/request'
import { TabShelf } from '@/core/drafts/TabShelf'
import { useUnsaved } from '@/core/drafts/unsaved'
import { showAlert } from '@/core/popups/dialogs'
import { taskQueue } from '@/core/taskQueue'

const shelf = new TabShelf<{ text: string }>()

/**
 * What is being written for the chat beside a live picture. It leaves the field when it's sent, and is back if that fails:
 * with `v-model` an input method that composes meanwhile would write over it.
 * The tab keeps it for whoever has to sign in first.
 */
export function useChatDraft(streamId: () => string | undefined, failureText: string) {
  const text = ref('')
  /** what has been sent and isn't with the server yet */
  const waiting = ref<string[]>([])
  const inTurn = taskQueue(1)
  const unsent = () => [...waiting.value, text.value].filter(Boolean).join(' ')

  let key: string | undefined
  function keep(): boolean {
    if (!key)
      return false
    if (unsent())
      return shelf.write(key, { text: unsent() })
    shelf.delete(key)
    return true
  }
  watch(streamId, async (id) => {
    if (!id)
      return
    const kept = await shelf.open(`liveChat:${id}`)
    key = kept.key
    text.value ||= kept.content?.text ?? ''
  }, { immediate: true })
  watch(unsent, keep)
  useUnsaved({ isUnsaved: () => !!unsent().trim(), keep })

  /** Gives what was sent, if anything was. */
  async function send(): Promise<string | undefined> {
    const sent = text.value.trim()
    const to = streamId()
    if (!sent || !to)
      return
    if (!$i)
      return void askToSignIn()
    text.value = ''
    waiting.value.push(sent)
    return inTurn(async () => {
      // It came back with an earlier one.
      if (!waiting.value.length)
        return
      try {
        await apiRequest('live-chat/create', { text: sent, streamId: to })
        waiting.value.shift()
        return sent
      }
      catch (error) {
        console.warn('The message was not sent:', error)
        text.value = unsent()
        waiting.value = []
        showAlert({ type: 'error', text: failureText })
      }
    })
  }

  return { text, waiting, send }
}
