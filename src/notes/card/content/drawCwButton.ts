/*
 * Draws the button that opens and closes what a warning covers. While closed it also sums up the
 * hidden parts; the state itself belongs to the caller, who changes it in onClick.
 */
import type { VNode } from 'vue'
import type { Note } from '@/core/api/records/note'
import { h } from 'vue'
import { countCharacters } from '@/core/text/characters'
import { i18n } from '@/locales/i18n'

/** Opens what a content warning hides, and says what that is. */
export function drawCwButton(note: Note, isContentShown: boolean, onClick: () => void): VNode {
  const attributes = { 'class': '_button', 'type': 'button', 'aria-expanded': isContentShown, onClick }
  if (isContentShown)
    return h('button', attributes, [h('b', i18n.ts._cw.hide)])
  const summary = summaryOf(note)
  return h('button', attributes, [h('b', i18n.ts._cw.show), ...summary ? [h('span', summary)] : []])
}

/**
 * Text, two files and a poll give three parts joined by slashes. Missing parts drop out, and with
 * none the empty string keeps the second span away.
 */
function summaryOf({ text, files, poll }: Note): string {
  return [
    text && i18n.t('_cw.chars', { count: countCharacters(text) }),
    files?.length && i18n.t('_cw.files', { count: files.length }),
    poll && i18n.ts.poll,
  ].filter(Boolean).join(' / ')
}
