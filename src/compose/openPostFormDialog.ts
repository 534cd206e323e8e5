import type { PostFormProps } from './noteContent'
import { openPopup, untilClosed } from '@/core/popups/popupLayer'

const openForms = new Map<string, Promise<void>>()

/** Those that fade away: they hold their drafts until they have gone. */
const leavingForms = new Set<Promise<void>>()

/** Resolves when the dialog has closed. However often a button is pressed, there is one form for each purpose. */
export async function openPostFormDialog(props: PostFormProps = {}): Promise<void> {
  await Promise.all(leavingForms)
  const { reply, renote, channel, mention, specified, initialNote, initialText = '' } = props
  const purpose = [reply, renote, channel, mention, specified, initialNote].map(record => record?.id).join() + initialText
  await (openForms.get(purpose) ?? openForm(purpose, props))
}

function openForm(purpose: string, props: PostFormProps): Promise<void> {
  const form = untilClosed(closed => openPopup(() => import('./OvPostFormDialog.vue'), props, {
    close: () => leavingForms.add(form),
    closed,
  }))
  openForms.set(purpose, form)
  form.then(() => {
    openForms.delete(purpose)
    leavingForms.delete(form)
  })
  return form
}
