import type { FunctionalComponent, VNode } from 'vue'
import type { Note } from '@/core/api/records/note'
import { h } from 'vue'
import { appLink } from '@/core/router/appLink'
import { i18n } from '@/locales/i18n'
import { drawMarkup } from '@/notes/markup/drawMarkup'
import { drawMediaList } from '@/notes/media/drawMediaList'
import { isLongNote } from '../noteRecord'
import CollapsibleText from './CollapsibleText.vue'
import { drawReplyLink } from './drawReplyLink'
import OvPoll from './OvPoll.vue'
import './noteContent.css'

// A component, so that its text hears from the one around it how much of it shows.
const WholeContent: FunctionalComponent<{ note: Note }> = ({ note }) => drawWhole(note)
WholeContent.props = ['note']

/** The body of a note that is shown inside another view. */
export function drawSubNoteContent(note: Note): VNode {
  return isLongNote(note) ? h(CollapsibleText, () => h(WholeContent, { note })) : drawWhole(note)
}

function drawWhole(note: Note): VNode {
  const { text, user, emojis, files } = note
  return h('div', [
    drawMarkup({ text, author: user, customEmojis: emojis }, [
      note.deletedAt && h('span', { class: 'note-deleted' }, `(${i18n.ts.deleted})`),
      note.replyId && drawReplyLink(note.replyId),
    ].filter(Boolean), note.renoteId
      // Between words, as it stands in running text.
      ? [' ', h('a', { class: '_link', ...appLink(`/pruffs/${note.renoteId}`) }, `${i18n.ts.quotedNote} ...`)]
      : []),
    ...files?.length ? [drawCaption(`(${i18n.t('withNFiles', { n: files.length })})`), drawMediaList({ mediaList: files })] : [],
    ...note.poll ? [drawCaption(i18n.ts.poll), h(OvPoll, { note })] : [],
  ])
}

function drawCaption(text: string): VNode {
  return h('p', { class: '_caption' }, text)
}
