import type { ComponentInternalInstance } from 'vue'
import type { DialogOptions } from './dialogOptions'
import { i18n } from '@/locales/i18n'
import { discardWork, lostWith, namesOf } from '../drafts/unsaved'
import { plain } from '../text/plain'
import { askConfirm } from './dialogs'

/** Whether the page, or a component with all that is in it, may go: people are asked when that would lose something. */
export async function mayLose(component?: ComponentInternalInstance): Promise<boolean> {
  return !lostWith(component).length || askToLose({ type: 'warning', text: i18n.ts.leaveConfirm }, component)
}

/** Asks something in any case, and names what would be lost with a "yes". */
export async function askToLose(question: DialogOptions, component?: ComponentInternalInstance): Promise<boolean> {
  const names = namesOf(lostWith(component))
  const loss = names.length ? `\n\n${i18n.t('notSavedYet', { x: plain(names.join(', ')) })}` : ''
  const { canceled } = await askConfirm({ ...question, text: question.text + loss })
  if (!canceled)
    discardWork(lostWith(component))
  return !canceled
}
