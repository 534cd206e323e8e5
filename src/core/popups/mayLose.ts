import type { ComponentInternalInstance } from 'vue'
import type { DialogOptions } from './dialogOptions'
import { i18n } from '@/locales/i18n'
import { plain } from '../text/plain'
import { forgetUnsaved, hasUnsaved, namesOfUnsaved } from '../unsaved'
import { askConfirm } from './dialogs'

/** Whether the page, or a component with all that is in it, may go: people are asked when something in it isn't saved. */
export async function mayLose(component?: ComponentInternalInstance): Promise<boolean> {
  return !hasUnsaved(component) || askToLose({ type: 'warning', text: i18n.ts.leaveConfirm }, component)
}

/** Asks something in any case, and names what would be lost with a "yes". */
export async function askToLose(question: DialogOptions, component?: ComponentInternalInstance): Promise<boolean> {
  const names = namesOfUnsaved(component)
  const loss = names.length ? `\n\n${i18n.t('notSavedYet', { x: plain(names.join(', ')) })}` : ''
  const { canceled } = await askConfirm({ ...question, text: question.text + loss })
  if (!canceled && !component)
    forgetUnsaved()
  return !canceled
}
