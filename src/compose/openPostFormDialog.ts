import type { PostFormProps } from './noteContent'
import { openPopup, untilClosed } from '@/core/popups/popupLayer'

const openForms = new Map<string, Promise<void>>()

/** Resolves when the dialog has closed. However often a button is pressed, there is one form for each purpose. */
export function openPostFormDialog(props: PostFormProps & { animation?: boolean } = {}): Promise<void> {
  const { reply, renote, channel, mention, specified, initialNote, initialText = '' } = props
  const purpose = [reply, renote, channel, mention, specified, initialNote].map(record => record?.id).join() + initialText
  const open = openForms.get(purpose)
    ?? untilClosed(closed => openPopup(() => import('./OvPostFormDialog.vue'), props, { closed })).finally(() => openForms.delete(purpose))
  openForms.set(purpose, open)
  return open
}
