import type { PostFormProps } from './noteContent'
import { openPopup, untilClosed } from '@/core/popups/popupLayer'

/** Those that fade away: they hold their drafts until they have gone. */
const leavingForms = new Set<Promise<void>>()

/** Resolves when the dialog has closed. */
export async function openPostFormDialog(props: PostFormProps & { animation?: boolean } = {}): Promise<void> {
  await Promise.all(leavingForms)
  const form = untilClosed(closed => openPopup(() => import('./OvPostFormDialog.vue'), props, {
    close: () => leavingForms.add(form),
    closed,
  }))
  await form
  leavingForms.delete(form)
}
